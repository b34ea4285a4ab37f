/*
 * Lets the user set the kitchen server's port and PIN, and start or stop it. The stored settings
 * are loaded first; until they arrive, neither the form nor the address list is drawn. Both then
 * share one watch of the server, so the status an action answers also has the addresses read
 * again. The form keeps typed text apart from the stored settings, and each answer with settings
 * replaces both. Save, start and stop run through one action, which supplies the busy state, the
 * message and the error.
 */
import { type FormEvent, useState } from 'react'
import type { KitchenServerStatus, KitchenSettings } from '../../shared/api/lan'
import { MAX_PIN_LENGTH } from '../../shared/api/lan/protocol'
import { api } from '../api'
import { t, useT } from '../i18n'
import { Block } from '../kit/Block'
import { TextField, WholeNumberField } from '../kit/fields'
import { MessageLine } from '../kit/MessageLine'
import { StatusBadge } from '../kit/StatusBadge'
import { useAction } from '../kit/useAction'
import { useRequest } from '../kit/useRequest'
import { AddressList } from './AddressList'
import { type ServerWatch, useServerWatch } from './useServerWatch'

export function KitchenScreenSettings() {
  const t = useT()
  const settings = useRequest(api.lan.kitchen.getSettings, [], 'restoran.kitchen_screen_load_error')
  const server = useServerWatch('kitchen')
  return (
    <Block title={t('restoran.kitchen_screen_title')}>
      <p className="hint">{t('restoran.kitchen_screen_hint')}</p>
      <MessageLine error={settings.error} />
      {settings.data && (
        <div className="columns">
          <ServerForm stored={settings.data} onStored={settings.setData} server={server} />
          <AddressList
            title="restoran.kitchen_screen_addresses"
            addresses={server.addresses}
            emptyText="restoran.kitchen_screen_no_address"
            hints={[
              'restoran.kitchen_screen_address_hint',
              'restoran.kitchen_screen_firewall_hint',
              'restoran.kitchen_screen_static_ip_hint',
            ]}
          />
        </div>
      )}
    </Block>
  )
}

interface ServerFormProps {
  stored: KitchenSettings
  onStored: (settings: KitchenSettings) => void
  server: ServerWatch
}

function ServerForm({ stored, onStored, server }: ServerFormProps) {
  const t = useT()
  // The stored values only fill the fields on the first render. A later change of `stored` does
  // not reach them, so every answer has to pass through take().
  const [port, setPort] = useState(String(stored.port))
  const [pin, setPin] = useState(stored.pin)
  const action = useAction()
  const isRunning = server.status?.running

  // Updates the stored settings and both fields together. Without the two setters, a PIN drawn by
  // the core would be stored but not seen in the form.
  const take = (settings: KitchenSettings) => {
    onStored(settings)
    setPort(String(settings.port))
    setPin(settings.pin)
  }
  const save = async () => {
    // An empty port becomes 0 and is left for the core to refuse. An empty PIN is left out
    // altogether, since spreading '' adds no property: port "3939" with no PIN sends { port: 3939
    // }.
    const { settings, status } = await api.lan.kitchen.setSettings({ port: Number(port), ...(pin && { pin }) })
    take(settings)
    server.takeStatus(status)
    return t('restoran.kitchen_screen_saved')
  }
  // Saving comes first so that the server starts with what is on the form. If the save is refused,
  // the rejection leaves this function before api.lan.start() is reached.
  const start = async () => {
    const savedText = await save()
    server.takeStatus(await api.lan.start())
    // The start draws a PIN when there was none.
    take(await api.lan.kitchen.getSettings())
    return savedText
  }
  // Leaves the form alone: text that was typed but not saved is still there after a stop.
  const stop = async () => server.takeStatus(await api.lan.stop())
  const run = (work: () => Promise<unknown>) => action.run(work, 'restoran.kitchen_screen_action_error')
  // Enter in a field lands here too, so it saves without starting. preventDefault() keeps the
  // browser from submitting the form itself and loading the page anew.
  const submit = (event: FormEvent) => {
    event.preventDefault()
    run(save)
  }

  return (
    <form className="lan-part" noValidate onSubmit={submit}>
      <StatusLine status={server.status} />
      <MessageLine error={startFailure(server.status?.error, stored.port)} />
      <div className="lan-fields">
        <WholeNumberField label={t('restoran.kitchen_screen_port')} value={port} onChange={setPort} />
        <TextField
          label={t('restoran.kitchen_screen_pin')}
          inputMode="numeric"
          data-codes="own"
          value={pin}
          onChange={text => setPin(text.replace(/\D/g, '').slice(0, MAX_PIN_LENGTH))}
        />
      </div>
      <p className="hint">
        {t('restoran.kitchen_screen_port_hint')} {t('restoran.kitchen_screen_pin_hint')}
      </p>
      {stored.weak_pin && <MessageLine warning={t('restoran.kitchen_screen_pin_weak')} />}
      <p className="msg warning">
        <b>{t('restoran.kitchen_warn_network_title')}:</b> {t('restoran.kitchen_warn_network')}
      </p>
      <div className="foot">
        <button type="submit" className="btn" disabled={action.isBusy}>
          {t('common.save')}
        </button>
        <button
          type="button"
          className={isRunning ? 'btn' : 'btn primary'}
          disabled={action.isBusy}
          data-once
          onClick={() => run(isRunning ? stop : start)}
        >
          {t(isRunning ? 'restoran.kitchen_screen_stop' : 'restoran.kitchen_screen_start')}
        </button>
      </div>
      <MessageLine error={action.error} message={action.message} />
    </form>
  )
}

/**
 * An undefined status shows the label without a badge. That is why the stopped case compares with
 * false: a plain negation would report a server as stopped before its first answer.
 */
function StatusLine({ status }: { status: KitchenServerStatus | undefined }) {
  const t = useT()
  return (
    <p className="lan-status">
      {t('restoran.kitchen_screen_status')}:{' '}
      {status?.running && (
        <>
          <StatusBadge tone="success">
            {t('restoran.kitchen_screen_status_running', { port: String(status.port) })}
          </StatusBadge>{' '}
          <span>{t('restoran.kitchen_screen_clients', { count: status.clients })}</span>
        </>
      )}
      {status?.running === false && (
        <StatusBadge tone={status.error ? 'danger' : 'neutral'}>
          {t(status.error ? 'restoran.kitchen_screen_status_error' : 'restoran.kitchen_screen_status_stopped')}
        </StatusBadge>
      )}
    </p>
  )
}

/** Names the stored port, which is the one that was tried, whatever has been typed since. */
function startFailure(code: string | null | undefined, port: number): string {
  // The empty string stands for no error. A code without a wording of its own still appears inside
  // the generic text, so it is not lost.
  if (!code) return ''
  if (code === 'EADDRINUSE') return t('restoran.kitchen_screen_error_port_busy', { port })
  if (code === 'KITCHEN_PIN_MISSING') return t('restoran.kitchen_screen_error_pin_missing')
  return t('restoran.kitchen_screen_error_generic', { code })
}
