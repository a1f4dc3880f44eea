import { account, type UiLang } from '@tovrane/i18n'
import { useId } from 'react'
import { DeleteAccountErrorSchema, DeleteAccountResultSchema, type DeleteAccountError } from '../../../../shared/account'
import { deleteAccount } from '../../../../shared/account-messages'
import { askCore } from '../../../shared/bridge'
import { Button } from '../../../shared/controls'
import { Spinner } from '../../../shared/drawings'
import { useDeleteQuestion } from '../../use-delete-question'
import { Card, Row, Tile } from '../parts'
import { PERSON_GONE_ICON } from './icons'

interface DeleteAccountProps {
  lang: UiLang
  /** The person is leaving already. */
  disabled: boolean
  onDeleting(deleting: boolean): void
}

export function DeleteAccount({ lang, disabled, onDeleting }: DeleteAccountProps) {
  const words = account[lang]
  const { step, isOpen, isDeleting, button, ask, cancel, confirm } = useDeleteQuestion(requestDeletion)
  const question = useId()
  const failure = useId()
  const failed = DeleteAccountErrorSchema.safeParse(step).data

  async function remove() {
    if (disabled || step !== 'asking') return
    onDeleting(true)
    await confirm()
    onDeleting(false)
  }

  if (isOpen) {
    return (
      <Card index={2}>
        <div role="alertdialog" className="home-delete tv-pop-in" aria-label={words['delete.button']} aria-describedby={question} aria-busy={isDeleting}>
          <p id={question}>{words['delete.question']}</p>
          <div>
            <Button variant="danger" disabled={isDeleting || disabled} onClick={() => void remove()}>
              {isDeleting && <Spinner size={14} />}
              {words['delete.confirm']}
            </Button>
            <Button variant="ghost" autoFocus disabled={isDeleting} onClick={cancel}>
              {words['delete.cancel']}
            </Button>
            <span role="status">{isDeleting && words['delete.busy']}</span>
          </div>
        </div>
      </Card>
    )
  }
  return (
    <Card index={2}>
      <Row
        wrap
        label={words['delete.button']}
        sub={words['delete.sub']}
        tile={<Tile tone="danger">{PERSON_GONE_ICON}</Tile>}
        after={
          failed && (
            <p id={failure} className="home-delete-failed" role="alert">
              {failed === 'unsent' ? words['signIn.error.offline'] : words[`delete.${failed}`]}
            </p>
          )
        }
      >
        <Button
          variant="ghost"
          className="home-delete-ask"
          ref={button}
          aria-describedby={failed ? failure : undefined}
          onClick={ask}
        >
          {words['delete.button']}
        </Button>
      </Row>
    </Card>
  )
}

/** Whatever does not read as a plain yes is no deletion. */
async function requestDeletion(): Promise<'done' | DeleteAccountError> {
  const answer = await askCore(deleteAccount, true).catch(() => null)
  const read = DeleteAccountResultSchema.safeParse(answer)
  if (!read.success) return 'failed'
  return read.data.ok ? 'done' : read.data.error
}
