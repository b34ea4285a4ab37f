import enAccountType from './en/account_type.json'
import enAirlineProvider from './en/airline_provider.json'
import enAppMenu from './en/app_menu.json'
import enAppSettings from './en/appSettings.json'
import enAyarlar from './en/ayarlar.json'
import enCari from './en/cari.json'
import enCariTransactionType from './en/cari_transaction_type.json'
import enCek from './en/cek.json'
import enCommon from './en/common.json'
import enComponents from './en/components.json'
import enCurrency from './en/currency.json'
import enDashboard from './en/dashboard.json'
import enDesktop from './en/desktop.json'
import enErrCore from './en/errCore.json'
import enErrSystem from './en/errSystem.json'
import enErrTravel from './en/errTravel.json'
import enExport from './en/export.json'
import enKasa from './en/kasa.json'
import enKasaCategory from './en/kasa_category.json'
import enKasaTransactionType from './en/kasa_transaction_type.json'
import enMenu from './en/menu.json'
import enMovementType from './en/movement_type.json'
import enPaymentStatus from './en/payment_status.json'
import enPaymentStatusOptions from './en/payment_status_options.json'
import enPaymentType from './en/payment_type.json'
import enPdf from './en/pdf.json'
import enRaporlar from './en/raporlar.json'
import enRecurring from './en/recurring.json'
import enReport from './en/report.json'
import enRestoran from './en/restoran.json'
import enSatis from './en/satis.json'
import enSetupWizard from './en/setupWizard.json'
import enStok from './en/stok.json'
import enTourType from './en/tour_type.json'
import enUnit from './en/unit.json'
import enVisaStatus from './en/visa_status.json'
import trAccountType from './tr/account_type.json'
import trAirlineProvider from './tr/airline_provider.json'
import trAppMenu from './tr/app_menu.json'
import trAppSettings from './tr/appSettings.json'
import trAyarlar from './tr/ayarlar.json'
import trCari from './tr/cari.json'
import trCariTransactionType from './tr/cari_transaction_type.json'
import trCek from './tr/cek.json'
import trCommon from './tr/common.json'
import trComponents from './tr/components.json'
import trCurrency from './tr/currency.json'
import trDashboard from './tr/dashboard.json'
import trDesktop from './tr/desktop.json'
import trErrCore from './tr/errCore.json'
import trErrSystem from './tr/errSystem.json'
import trErrTravel from './tr/errTravel.json'
import trExport from './tr/export.json'
import trKasa from './tr/kasa.json'
import trKasaCategory from './tr/kasa_category.json'
import trKasaTransactionType from './tr/kasa_transaction_type.json'
import trMenu from './tr/menu.json'
import trMovementType from './tr/movement_type.json'
import trPaymentStatus from './tr/payment_status.json'
import trPaymentStatusOptions from './tr/payment_status_options.json'
import trPaymentType from './tr/payment_type.json'
import trPdf from './tr/pdf.json'
import trRaporlar from './tr/raporlar.json'
import trRecurring from './tr/recurring.json'
import trReport from './tr/report.json'
import trRestoran from './tr/restoran.json'
import trSatis from './tr/satis.json'
import trSetupWizard from './tr/setupWizard.json'
import trStok from './tr/stok.json'
import trTourType from './tr/tour_type.json'
import trUnit from './tr/unit.json'
import trVisaStatus from './tr/visa_status.json'

/** One document per language; the English one decides which keys exist. */
const en = {
  common: enCommon,
  currency: enCurrency,
  appSettings: enAppSettings,
  menu: enMenu,
  app_menu: enAppMenu,
  errCore: enErrCore,
  payment_type: enPaymentType,
  kasa_transaction_type: enKasaTransactionType,
  cari_transaction_type: enCariTransactionType,
  account_type: enAccountType,
  payment_status: enPaymentStatus,
  payment_status_options: enPaymentStatusOptions,
  tour_type: enTourType,
  visa_status: enVisaStatus,
  movement_type: enMovementType,
  unit: enUnit,
  kasa_category: enKasaCategory,
  airline_provider: enAirlineProvider,
  errSystem: enErrSystem,
  errTravel: enErrTravel,
  export: enExport,
  pdf: enPdf,
  dashboard: enDashboard,
  desktop: enDesktop,
  raporlar: enRaporlar,
  report: enReport,
  kasa: enKasa,
  recurring: enRecurring,
  cari: enCari,
  cek: enCek,
  stok: enStok,
  satis: enSatis,
  ayarlar: enAyarlar,
  setupWizard: enSetupWizard,
  components: enComponents,
  restoran: enRestoran,
}

const tr: Catalog = {
  common: trCommon,
  currency: trCurrency,
  appSettings: trAppSettings,
  menu: trMenu,
  app_menu: trAppMenu,
  errCore: trErrCore,
  payment_type: trPaymentType,
  kasa_transaction_type: trKasaTransactionType,
  cari_transaction_type: trCariTransactionType,
  account_type: trAccountType,
  payment_status: trPaymentStatus,
  payment_status_options: trPaymentStatusOptions,
  tour_type: trTourType,
  visa_status: trVisaStatus,
  movement_type: trMovementType,
  unit: trUnit,
  kasa_category: trKasaCategory,
  airline_provider: trAirlineProvider,
  errSystem: trErrSystem,
  errTravel: trErrTravel,
  export: trExport,
  pdf: trPdf,
  dashboard: trDashboard,
  desktop: trDesktop,
  raporlar: trRaporlar,
  report: trReport,
  kasa: trKasa,
  recurring: trRecurring,
  cari: trCari,
  cek: trCek,
  stok: trStok,
  satis: trSatis,
  ayarlar: trAyarlar,
  setupWizard: trSetupWizard,
  components: trComponents,
  restoran: trRestoran,
}

export type Catalog = typeof en
export const catalogs = { tr, en }
