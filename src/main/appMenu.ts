import type { Menu } from '../desktop/types'
import { t } from './i18n'

/** The window's menu in the core's current language. */
export function buildMenuTemplate({ isDev }: { isDev: boolean }): Menu[] {
  return [
    { label: t('app_menu.file'), items: [{ role: 'quit', label: t('app_menu.quit') }] },
    {
      label: t('app_menu.edit'),
      items: [
        { role: 'undo', label: t('app_menu.undo') },
        { role: 'redo', label: t('app_menu.redo') },
        'separator',
        { role: 'cut', label: t('app_menu.cut') },
        { role: 'copy', label: t('app_menu.copy') },
        { role: 'paste', label: t('app_menu.paste') },
        { role: 'selectAll', label: t('app_menu.select_all') },
      ],
    },
    { label: t('app_menu.view'), items: [...(isDev ? developmentItems() : []), ...viewItems()] },
    {
      label: t('app_menu.window'),
      items: [
        { role: 'minimize', label: t('app_menu.minimize') },
        { role: 'close', label: t('app_menu.close') },
      ],
    },
    { label: t('app_menu.help'), items: [{ role: 'about', label: t('app_menu.about') }] },
  ]
}

function developmentItems(): Menu['items'] {
  return [
    { role: 'reload', label: t('app_menu.reload') },
    { role: 'forceReload', label: t('app_menu.force_reload') },
    { role: 'devTools', label: t('app_menu.dev_tools') },
    'separator',
  ]
}

function viewItems(): Menu['items'] {
  return [
    { role: 'resetZoom', label: t('app_menu.reset_zoom') },
    { role: 'zoomIn', label: t('app_menu.zoom_in') },
    { role: 'zoomOut', label: t('app_menu.zoom_out') },
    'separator',
    { role: 'fullscreen', label: t('app_menu.fullscreen') },
  ]
}
