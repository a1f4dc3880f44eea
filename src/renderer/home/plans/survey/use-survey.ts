import type { SurveyAnswers, SurveyStatus } from '@tovrane/protocol'
import { useEffect, useState } from 'react'
import { answerSurvey, readSurvey, type SurveyResult } from '../../../../shared/billing-messages'
import { askBilling } from '../ask-billing'
import { keepAsking } from '../keep-asking'

export interface SurveyHandle {
  /** Null until it is known whether this account has answered. */
  status: SurveyStatus | null
  submit(answers: SurveyAnswers): Promise<SurveyResult>
}

/**
 * Where the survey stands for this account. `paid` is null while there is none, and changes when a payment lands, which
 * may have spent the discount.
 */
export function useSurvey(paid: string | null): SurveyHandle {
  const [status, setStatus] = useState<SurveyStatus | null>(null)
  useEffect(() => {
    if (paid === null) return
    let isOver = false
    const stop = keepAsking(async () => {
      const result = await askBilling(readSurvey, true)
      if (result.ok && !isOver) setStatus(result.status)
      return result.ok
    })
    return () => {
      isOver = true
      stop()
    }
  }, [paid])

  const keep = (result: SurveyResult) => {
    if (result.ok) setStatus(result.status)
  }

  async function submit(answers: SurveyAnswers) {
    const result = await askBilling(answerSurvey, answers)
    keep(result)
    // Answered before: the server says where the discount stands.
    if (!result.ok && result.error === 'survey_done') void askBilling(readSurvey, true).then(keep)
    return result
  }

  return { status: paid === null ? null : status, submit }
}
