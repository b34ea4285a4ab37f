import { useState } from 'react'
import type { RentHistoryPreview } from '../../../../shared/api/emlak'
import type { CashAccount } from '../../../../shared/api/kasa'
import { api } from '../../../api'
import { t } from '../../../i18n'
import { useOpener } from '../../../kit/focus'
import { useAction } from '../../../kit/useAction'

/** Stands for the account of past rents, which is made at the commit. */
export const NEW_CASH_ACCOUNT_CHOICE = '__new__'

interface Session {
  token: string
  preview: RentHistoryPreview
  accounts: CashAccount[]
  /** An account's id, or the new one. */
  choice: string
}

export type RentHistoryImport = ReturnType<typeof useRentHistoryImport>

export function useRentHistoryImport(onImported: () => void) {
  const action = useAction()
  const [session, setSession] = useState<Session | null>(null)
  const opener = useOpener()
  const requests = api.emlak.imports.rentHistory

  const start = () =>
    action.run(async () => {
      opener.remember()
      const file = await requests.selectImportFile()
      if (!file.success) return
      // The file before must not stay on offer when this one can't be read.
      setSession(null)
      const preview = await requests.previewImport(file.token)
      const accounts = await api.kasa.accounts.list()
      const choice = String(findPastRentAccount(accounts)?.id ?? NEW_CASH_ACCOUNT_CHOICE)
      setSession({ token: file.token, preview, accounts, choice })
    }, 'common.import_error')

  // The focus would go with the panel.
  const close = () => {
    setSession(null)
    opener.giveFocusBack()
  }

  /** A new account becomes the choice at once, so that a second try makes no second one. */
  const chosenAccountId = async (open: Session) => {
    if (open.choice !== NEW_CASH_ACCOUNT_CHOICE) return Number(open.choice)
    const account = await api.kasa.accounts.create({ name: t('emlak.imp_rent_account_name'), account_type: 'kasa' })
    setSession({ ...open, accounts: [...open.accounts, account], choice: String(account.id) })
    return account.id
  }

  const commit = () =>
    action.run(async () => {
      if (!session?.preview.canCommit) return
      const options = { cash_account_id: await chosenAccountId(session) }
      const { created, skipped } = await requests.commitImport(session.token, options)
      close()
      onImported()
      return t('emlak.imp_rent_done', { created, skipped })
    }, 'common.import_error')

  const cancel = () => {
    close()
    action.clear()
  }
  const setChoice = (choice: string) => setSession(session && { ...session, choice })
  return { action, session, start, setChoice, cancel, commit }
}

export function findPastRentAccount(accounts: CashAccount[]): CashAccount | undefined {
  return accounts.find(account => account.name === t('emlak.imp_rent_account_name'))
}
