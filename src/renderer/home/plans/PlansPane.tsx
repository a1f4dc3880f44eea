import './plans.css'
import { account, format, survey, type UiLang } from '@tovrane/i18n'
import type { PlanStatus } from '@tovrane/protocol'
import { useState } from 'react'
import type { SurveyResult } from '../../../shared/billing-messages'
import { useFocusBack } from '../../shared/focus-back'
import { planBody, signedInEmail } from '../account/account-model'
import { useAccount } from '../account/use-account'
import type { HomePane } from '../home-pane'
import { Outcome } from './Outcome'
import { PaidPlans } from './PaidPlans'
import { paidKey } from './pay-model'
import { PayLine } from './PayLine'
import { offersContact } from './prices'
import { PromoField } from './PromoField'
import { offersSurvey } from './survey/survey-model'
import { SurveyCard } from './survey/SurveyCard'
import { SurveyTrigger } from './survey/SurveyTrigger'
import { useSurvey } from './survey/use-survey'
import { useOffer } from './use-offer'
import { usePay } from './use-pay'

/** The plans with their prices, payment and promo codes. */
export function PlansPane({ lang }: HomePane) {
  const state = useAccount()
  const body = planBody(state)
  if (body?.kind === 'loading') return <p>{account[lang]['plan.loading']}</p>
  // Nothing of one person's payments stays for the next.
  return body?.kind === 'plan' && <PlanOffer key={signedInEmail(state)} status={body.status} lang={lang} />
}

/** Whether the survey stands in the plans' place, or what came of it. */
type SurveyView = 'closed' | 'open' | 'answered' | 'answeredBefore'

function PlanOffer({ status, lang }: { status: PlanStatus; lang: UiLang }) {
  const offer = useOffer(true)
  const pay = usePay(offer?.payments === true, status, lang)
  const answers = useSurvey(offer?.surveyDiscount ? paidKey(status) : null)
  const [view, setView] = useState<SurveyView>('closed')
  const { button, giveWay } = useFocusBack()
  const percent = offer?.surveyDiscount?.percent ?? 0
  // The discount is for a first payment, not for who has paid already.
  const sellsFirst = status.plan === 'free'
  const discount = (sellsFirst && answers.status?.discount) || null

  function end(result: SurveyResult) {
    setView(result.ok ? 'answered' : 'answeredBefore')
    // The discount is for the first month, not for a year.
    if (result.ok && result.status.discount === 'available') pay?.setPeriod('month')
  }

  if (view === 'open') {
    return <SurveyCard lang={lang} percent={percent} onSubmit={answers.submit} onDone={end} onClose={() => setView('closed')} />
  }
  return (
    <>
      {view !== 'closed' && <SurveyThanks lang={lang} percent={percent} isNew={view === 'answered'} inPrices={discount === 'available' && pay?.state.period === 'month'} />}
      {offer && <PaidPlans offer={offer} status={status} lang={lang} pay={pay} discount={discount} />}
      <div className="plans-cards">
        {view === 'closed' && sellsFirst && offersSurvey(offer, answers.status) && (
          <SurveyTrigger
            lang={lang}
            percent={percent}
            button={button}
            onOpen={() => {
              giveWay()
              setView('open')
            }}
          />
        )}
        <PromoField lang={lang} inline />
        {offersContact(offer) && <PayLine lang={lang} throughUs={offer?.payments === false} inline />}
      </div>
    </>
  )
}

function SurveyThanks({ lang, percent, isNew, inPrices }: { lang: UiLang; percent: number; isNew: boolean; inPrices: boolean }) {
  const words = survey[lang]
  const thanks = inPrices ? format(words.thanks, { percent }) : words.thanksPlain
  return (
    <div className="survey-thanks">
      <Outcome tone="done">{isNew ? thanks : words['error.survey_done']}</Outcome>
    </div>
  )
}
