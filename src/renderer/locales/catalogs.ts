// Written by scripts/catalogs.mjs from the files in en/. Changes made here are lost.
import en_account_type from './en/account_type.json'
import en_airline_provider from './en/airline_provider.json'
import en_alis from './en/alis.json'
import en_appSettings from './en/appSettings.json'
import en_app_menu from './en/app_menu.json'
import en_ayarlar from './en/ayarlar.json'
import en_cari from './en/cari.json'
import en_cari_transaction_type from './en/cari_transaction_type.json'
import en_cek from './en/cek.json'
import en_common from './en/common.json'
import en_components from './en/components.json'
import en_currency from './en/currency.json'
import en_dashboard from './en/dashboard.json'
import en_desktop from './en/desktop.json'
import en_emlak from './en/emlak.json'
import en_errCore from './en/errCore.json'
import en_errSystem from './en/errSystem.json'
import en_errTravel from './en/errTravel.json'
import en_export from './en/export.json'
import en_globalSearch from './en/globalSearch.json'
import en_kasa from './en/kasa.json'
import en_kasa_category from './en/kasa_category.json'
import en_kasa_transaction_type from './en/kasa_transaction_type.json'
import en_kitchen_web from './en/kitchen_web.json'
import en_menu from './en/menu.json'
import en_movement_type from './en/movement_type.json'
import en_payment_status from './en/payment_status.json'
import en_payment_status_options from './en/payment_status_options.json'
import en_payment_type from './en/payment_type.json'
import en_pdf from './en/pdf.json'
import en_raporlar from './en/raporlar.json'
import en_recurring from './en/recurring.json'
import en_report from './en/report.json'
import en_restoran from './en/restoran.json'
import en_restoran_rapor from './en/restoran_rapor.json'
import en_satis from './en/satis.json'
import en_setupWizard from './en/setupWizard.json'
import en_stok from './en/stok.json'
import en_tour_type from './en/tour_type.json'
import en_turizm from './en/turizm.json'
import en_unit from './en/unit.json'
import en_visa_status from './en/visa_status.json'
import tr_account_type from './tr/account_type.json'
import tr_airline_provider from './tr/airline_provider.json'
import tr_alis from './tr/alis.json'
import tr_appSettings from './tr/appSettings.json'
import tr_app_menu from './tr/app_menu.json'
import tr_ayarlar from './tr/ayarlar.json'
import tr_cari from './tr/cari.json'
import tr_cari_transaction_type from './tr/cari_transaction_type.json'
import tr_cek from './tr/cek.json'
import tr_common from './tr/common.json'
import tr_components from './tr/components.json'
import tr_currency from './tr/currency.json'
import tr_dashboard from './tr/dashboard.json'
import tr_desktop from './tr/desktop.json'
import tr_emlak from './tr/emlak.json'
import tr_errCore from './tr/errCore.json'
import tr_errSystem from './tr/errSystem.json'
import tr_errTravel from './tr/errTravel.json'
import tr_export from './tr/export.json'
import tr_globalSearch from './tr/globalSearch.json'
import tr_kasa from './tr/kasa.json'
import tr_kasa_category from './tr/kasa_category.json'
import tr_kasa_transaction_type from './tr/kasa_transaction_type.json'
import tr_kitchen_web from './tr/kitchen_web.json'
import tr_menu from './tr/menu.json'
import tr_movement_type from './tr/movement_type.json'
import tr_payment_status from './tr/payment_status.json'
import tr_payment_status_options from './tr/payment_status_options.json'
import tr_payment_type from './tr/payment_type.json'
import tr_pdf from './tr/pdf.json'
import tr_raporlar from './tr/raporlar.json'
import tr_recurring from './tr/recurring.json'
import tr_report from './tr/report.json'
import tr_restoran from './tr/restoran.json'
import tr_restoran_rapor from './tr/restoran_rapor.json'
import tr_satis from './tr/satis.json'
import tr_setupWizard from './tr/setupWizard.json'
import tr_stok from './tr/stok.json'
import tr_tour_type from './tr/tour_type.json'
import tr_turizm from './tr/turizm.json'
import tr_unit from './tr/unit.json'
import tr_visa_status from './tr/visa_status.json'

/** One document per language; the English one decides which keys exist. */
const en = {
  account_type: en_account_type,
  airline_provider: en_airline_provider,
  alis: en_alis,
  appSettings: en_appSettings,
  app_menu: en_app_menu,
  ayarlar: en_ayarlar,
  cari: en_cari,
  cari_transaction_type: en_cari_transaction_type,
  cek: en_cek,
  common: en_common,
  components: en_components,
  currency: en_currency,
  dashboard: en_dashboard,
  desktop: en_desktop,
  emlak: en_emlak,
  errCore: en_errCore,
  errSystem: en_errSystem,
  errTravel: en_errTravel,
  export: en_export,
  globalSearch: en_globalSearch,
  kasa: en_kasa,
  kasa_category: en_kasa_category,
  kasa_transaction_type: en_kasa_transaction_type,
  kitchen_web: en_kitchen_web,
  menu: en_menu,
  movement_type: en_movement_type,
  payment_status: en_payment_status,
  payment_status_options: en_payment_status_options,
  payment_type: en_payment_type,
  pdf: en_pdf,
  raporlar: en_raporlar,
  recurring: en_recurring,
  report: en_report,
  restoran: en_restoran,
  restoran_rapor: en_restoran_rapor,
  satis: en_satis,
  setupWizard: en_setupWizard,
  stok: en_stok,
  tour_type: en_tour_type,
  turizm: en_turizm,
  unit: en_unit,
  visa_status: en_visa_status,
}

/**
 * The annotation has the compiler hold this document against the English one. If tr/common.json
 * lacked the `save` that en/common.json has, this assignment would not compile. The reverse is not
 * caught here: the values are imported objects rather than literals written in place, so
 * TypeScript accepts additional keys inside them. Such a key shows up in catalogs.test.ts, which
 * compares the sorted full keys of both languages. The same goes for lists, whose length is not
 * part of their type: the test counts each entry by its position, so a list that is one text
 * shorter differs there.
 */
const tr: Catalog = {
  account_type: tr_account_type,
  airline_provider: tr_airline_provider,
  alis: tr_alis,
  appSettings: tr_appSettings,
  app_menu: tr_app_menu,
  ayarlar: tr_ayarlar,
  cari: tr_cari,
  cari_transaction_type: tr_cari_transaction_type,
  cek: tr_cek,
  common: tr_common,
  components: tr_components,
  currency: tr_currency,
  dashboard: tr_dashboard,
  desktop: tr_desktop,
  emlak: tr_emlak,
  errCore: tr_errCore,
  errSystem: tr_errSystem,
  errTravel: tr_errTravel,
  export: tr_export,
  globalSearch: tr_globalSearch,
  kasa: tr_kasa,
  kasa_category: tr_kasa_category,
  kasa_transaction_type: tr_kasa_transaction_type,
  kitchen_web: tr_kitchen_web,
  menu: tr_menu,
  movement_type: tr_movement_type,
  payment_status: tr_payment_status,
  payment_status_options: tr_payment_status_options,
  payment_type: tr_payment_type,
  pdf: tr_pdf,
  raporlar: tr_raporlar,
  recurring: tr_recurring,
  report: tr_report,
  restoran: tr_restoran,
  restoran_rapor: tr_restoran_rapor,
  satis: tr_satis,
  setupWizard: tr_setupWizard,
  stok: tr_stok,
  tour_type: tr_tour_type,
  turizm: tr_turizm,
  unit: tr_unit,
  visa_status: tr_visa_status,
}

/**
 * Derived from the English JSON files, so a key added there becomes required of every document
 * declared as Catalog, with no interface to keep in step. The nesting gives the full keys:
 * `port_hint` inside `restoran` would be reached as restoran.port_hint. The texts themselves are
 * typed as plain strings, so the type says nothing about their content. A translation that is
 * empty, or that drops a placeholder such as {{port}}, still compiles; the tests on blank texts
 * and on placeholders are what report it.
 */
export type Catalog = typeof en
/**
 * Keyed by language code, and both entries have the same shape, so code can pick a language at run
 * time and use the same keys on either. The static imports load both languages with this module;
 * nothing has to be fetched when the language changes. The documents are shared by every importer
 * and are not frozen, so treat them as read-only. A further language needs its own document
 * declared as Catalog and an entry here, and also a place in catalogs.test.ts, which names `en`
 * and `tr` explicitly and would not check a third one by itself.
 */
export const catalogs = { tr, en }
