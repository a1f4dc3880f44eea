import type { ShowKind, TypeHint } from '@tovrane/protocol'
import type { PracticeScreen, Facts } from './screen'
import { sentence, type SentenceName } from './speech'
import type { Turn } from './turn'

interface LessonStep {
  words: SentenceName
  /** What is pointed at, as the sample names it, and what stands on it. */
  spot: string
  label?: string
  kind?: ShowKind
  typeHint?: TypeHint
  isDone(facts: Facts): boolean
}

interface Lesson {
  sample: string
  steps: LessonStep[]
  end: SentenceName
}

const LESSONS: Lesson[] = [
  {
    sample: 'form',
    steps: [
      { words: 'customerName', spot: 'name', label: 'Name', typeHint: { text: 'Malika Karimova', inside: true }, isDone: ({ name }) => name !== '' },
      { words: 'customerNews', spot: 'news', label: 'newsletter', isDone: ({ news }) => news === true },
      { words: 'customerSave', spot: 'save', label: 'Save', isDone: ({ saved }) => saved === true },
    ],
    end: 'customerDone',
  },
  {
    sample: 'list',
    steps: [
      { words: 'invoiceRow', spot: 'overdue', label: 'Overdue', isDone: ({ selected }) => selected === true },
      { words: 'invoiceMore', spot: 'more', label: 'More', isDone: ({ menu, paid }) => menu === true || paid === true },
      { words: 'invoicePaid', spot: 'paid', label: 'Mark as paid', isDone: ({ paid }) => paid === true },
    ],
    end: 'invoiceDone',
  },
  {
    sample: 'editor',
    steps: [
      { words: 'letter', spot: 'letter', kind: 'region', isDone: () => true },
      { words: 'letterWord', spot: 'day', label: 'Monday', kind: 'word', isDone: ({ selected, bold }) => selected === true || bold === true },
      { words: 'letterBold', spot: 'bold', label: 'B', isDone: ({ bold }) => bold === true },
    ],
    end: 'letterDone',
  },
  {
    sample: 'invoice',
    steps: [
      { words: 'billCustomer', spot: 'customer', label: 'Customer', typeHint: { text: 'Malika Karimova', inside: true }, isDone: ({ customer }) => customer !== '' },
      { words: 'billAmount', spot: 'amount', label: 'Amount', typeHint: { text: '120.00', inside: true }, isDone: ({ amount }) => amount !== '' },
      { words: 'billAdd', spot: 'add', label: 'Add', isDone: ({ added }) => added === true },
    ],
    end: 'billDone',
  },
  {
    sample: 'mail',
    steps: [
      { words: 'mailOpen', spot: 'spam', label: 'You have won!!!', isDone: ({ open, mails }) => open === 'Prize Centre' || !String(mails).includes('Prize') },
      { words: 'mailDelete', spot: 'delete', label: 'Delete', isDone: ({ mails }) => !String(mails).includes('Prize') },
    ],
    end: 'mailDone',
  },
  {
    sample: 'terminal',
    steps: [{ words: 'shellList', spot: 'shell', label: 'ls', isDone: ({ ran }) => String(ran).split('\n').includes('ls') }],
    end: 'shellDone',
  },
]

const TOUR: { words: SentenceName; spot?: string; label?: string }[] = [
  { words: 'tourWindow' },
  { words: 'tourName', spot: 'name', label: 'Name' },
  { words: 'tourCountry', spot: 'country', label: 'Country' },
  { words: 'tourSave', spot: 'save', label: 'Save' },
]

const ASKS_FOR_LESSON = /show me how|покажи,? как|qanday.*koʻrsat/i
const ASKS_FOR_TOUR = /explain|объясни|tushuntir/i

/** Leads a person through a small task on the sample windows, and judges by what really became of it. */
export class Teacher {
  #lesson: Lesson | null = null
  /** The step that the person is at, by the name that the app echoes. */
  #at: { stepId: string; step: number } | null = null

  constructor(private readonly screen: PracticeScreen) {}

  /** Answers a question that asks to be taught. False leaves it to somebody else. */
  answer(turn: Turn, question: string): boolean {
    this.stop()
    if (!turn.image) return false
    if (ASKS_FOR_TOUR.test(question)) return this.#explain(turn)
    if (!ASKS_FOR_LESSON.test(question)) return false
    this.#lesson = LESSONS.find(({ sample }) => sample === this.screen.front) ?? null
    return this.#goOn(turn, 0)
  }

  /** The person says that they have done a step. False when it was none of a lesson's. */
  judge(turn: Turn, stepId: string): boolean {
    const lesson = this.#lesson
    const at = this.#at
    const step = at?.stepId === stepId ? lesson?.steps[at.step] : undefined
    if (!lesson || !at || !step) return false
    const facts = this.screen.facts(lesson.sample)
    if (step.isDone(facts)) {
      turn.verdict(stepId, 'done')
      this.#goOn(turn, at.step + 1)
      return true
    }
    turn.verdict(stepId, 'not_done')
    // Such as a menu that was closed again.
    const before = lesson.steps[at.step - 1]
    if (turn.image && before && !before.isDone(facts) && this.screen.find(lesson.sample, before.spot, turn.image)) {
      this.#goOn(turn, at.step - 1)
      return true
    }
    // Its window may have moved, or be closed.
    if (this.#show(turn, lesson, at.step, stepId)) {
      turn.say(sentence('again', turn.lang))
    } else {
      this.stop()
      turn.say(sentence('choreLeft', turn.lang)).endGuide('failed')
    }
    return true
  }

  stop(): void {
    this.#lesson = null
    this.#at = null
  }

  /** Shows the next step that is still to do. Who is ahead of it need not go back. */
  #goOn(turn: Turn, from: number): boolean {
    const lesson = this.#lesson
    if (!lesson || !turn.image) return false
    const facts = this.screen.facts(lesson.sample)
    const next = lesson.steps.findIndex((step, at) => at >= from && (step.kind === 'region' || !step.isDone(facts)))
    const step = lesson.steps[next]
    // A person may have come to the end in another way.
    if (!step || lesson.steps.at(-1)?.isDone(facts)) {
      turn.say(sentence(lesson.end, turn.lang)).endGuide()
      this.stop()
      return true
    }
    const stepId = `t${turn.id}-s${next}`
    if (!this.#show(turn, lesson, next, stepId)) {
      this.stop()
      turn.endGuide('failed')
      return false
    }
    this.#at = { stepId, step: next }
    turn.say(sentence(step.words, turn.lang))
    return true
  }

  #show(turn: Turn, { sample, steps }: Lesson, index: number, stepId: string): boolean {
    const step = steps[index]
    const at = step && turn.image && this.screen.find(sample, step.spot, turn.image)
    if (!at) return false
    const { label = '', kind = 'click', typeHint } = step
    turn.step({ at, stepId, index, total: steps.length, label, kind, typeHint })
    return true
  }

  #explain(turn: Turn): boolean {
    const { image } = turn
    if (!image || this.screen.front !== 'form' || !this.screen.find('form', 'name', image)) return false
    let part = 0
    for (const { words, spot, label = '' } of TOUR) {
      const at = spot && this.screen.find('form', spot, image)
      const mark = at ? { part: part++, label, image, target: { imageId: image.id, ...at } } : undefined
      turn.say(sentence(words, turn.lang), { mark })
    }
    return true
  }
}
