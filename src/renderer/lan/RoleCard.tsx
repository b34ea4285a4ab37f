/*
 * Draws the settings of one role and saves each change as it is made, without a form. The settings
 * are loaded once and then replaced by what each save answers, while a separate watch supplies the
 * server's status and the role's addresses. The role's name picks both the watch and the texts.
 * Switch, PIN button and any extra controls share one save function and one busy state.
 */
import { type ReactNode, useState } from 'react'
import type { RoleSettings, SettingsSaveAnswer, ShopSettingsInput } from '../../shared/api/lan'
import { useT } from '../i18n'
import { Block } from '../kit/Block'
import { CheckField, TextField } from '../kit/fields'
import { MessageLine } from '../kit/MessageLine'
import { useAction } from '../kit/useAction'
import { useRequest } from '../kit/useRequest'
import { AddressList } from './AddressList'
import { useServerWatch } from './useServerWatch'

/**
 * What the card lends to a role's own controls. `save` takes just the changed properties and
 * returns nothing to wait for; its progress shows in isBusy, its result in the next `settings`.
 */
export interface RoleControls<Settings> {
  settings: Settings
  save: (change: ShopSettingsInput) => void
  isBusy: boolean
}

interface RoleCardProps<Settings> {
  /** Also the prefix of its texts. */
  name: 'waiter' | 'shop'
  /**
   * getSettings is handed on as a bare function, so it must work without `this`.
   */
  requests: {
    getSettings(): Promise<Settings>
    setSettings(change: ShopSettingsInput): Promise<SettingsSaveAnswer<Settings>>
  }
  /** The role's own settings, shown while it is on. */
  children?: (controls: RoleControls<Settings>) => ReactNode
}

/** A role beside the kitchen's: its switch, its PIN and its addresses. Every change is saved at once. */
export function RoleCard<Settings extends RoleSettings>({ name: role, requests, children }: RoleCardProps<Settings>) {
  const t = useT()
  const { data: settings, setData, error } = useRequest(requests.getSettings, [], `restoran.${role}_load_error`)
  const server = useServerWatch(role)
  const action = useAction()
  // Kept by the card and not by the PIN field, so a revealed PIN stays revealed when a new one is
  // drawn or the role is switched off and on.
  const [isPinShown, setIsPinShown] = useState(false)
  const { isBusy } = action

  // The card shows the answer, not the change that was sent. Switching a role on sends { enabled:
  // true }, and the PIN in the answer appears without another read. If the request is refused,
  // none of the following steps run, so the switch keeps its stored position.
  const save = (change: ShopSettingsInput) =>
    action.run(async () => {
      const answer = await requests.setSettings(change)
      setData(answer.settings)
      // Also has the addresses read again.
      server.takeStatus(answer.status)
      return t(`restoran.${role}_saved`)
    }, `restoran.${role}_action_error`)

  // The switch stays visible while the role is off; PIN, extra controls and addresses need
  // settings.enabled. The warning about a stopped server waits for an actual false, so an unknown
  // status raises none.
  return (
    <Block title={t(`restoran.${role}_title`)}>
      <p className="hint">{t(`restoran.${role}_hint`)}</p>
      <MessageLine error={error} />
      {settings && (
        <div className="columns">
          <div className="lan-part">
            <CheckField
              label={t(`restoran.${role}_enable`)}
              value={settings.enabled}
              onChange={enabled => save({ enabled })}
              disabled={isBusy}
            />
            {settings.enabled && (
              <>
                {server.status?.running === false && <MessageLine warning={t(`restoran.${role}_server_stopped`)} />}
                <div className="lan-fields">
                  <TextField
                    label={t(`restoran.${role}_pin`)}
                    type={isPinShown ? 'text' : 'password'}
                    value={settings.pin}
                    onChange={() => {}}
                    readOnly
                  />
                  <button type="button" className="btn" onClick={() => setIsPinShown(!isPinShown)}>
                    {t(`restoran.${role}_pin_${isPinShown ? 'hide' : 'show'}`)}
                  </button>
                  <button
                    type="button"
                    className="btn"
                    disabled={isBusy}
                    data-once
                    onClick={() => save({ regenerate: true })}
                  >
                    {t(`restoran.${role}_pin_regenerate`)}
                  </button>
                </div>
                <p className="hint">{t(`restoran.${role}_pin_hint`)}</p>
                {children?.({ settings, save, isBusy })}
              </>
            )}
            <MessageLine error={action.error} message={action.message} />
          </div>
          {settings.enabled && (
            <AddressList
              title={`restoran.${role}_addresses`}
              addresses={server.addresses}
              emptyText={`restoran.${role}_no_address`}
              hints={[`restoran.${role}_address_hint`]}
            />
          )}
        </div>
      )}
    </Block>
  )
}
