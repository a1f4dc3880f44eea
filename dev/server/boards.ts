import type { BoardElementType, Lang } from '@tovrane/protocol'
import { boxOf } from '../../src/shared/geometry'
import type { PracticeScreen } from './screen'
import { sentence, type SentenceName } from './speech'
import type { Turn } from './turn'

/** A text in each language. */
type Text = Record<Lang, string>

interface Part {
  /** The sentence that speaks of it. */
  words: SentenceName
  type: BoardElementType
  /** The word of that sentence with which it comes. */
  word?: Text
  /** What of the window it marks. */
  marks?: string
  [field: string]: unknown
}

interface Explanation {
  /** The sample, and what of it is explained. */
  sample: string
  spot: string
  title: Text
  heading: Text
  parts: Part[]
}

const EXPLANATIONS: Explanation[] = [
  {
    sample: 'mail',
    spot: 'spam',
    title: { ru: 'Письмо-ловушка', en: 'A trap', uz: 'Tuzoq xat' },
    heading: { ru: 'Как узнать обман в письме', en: 'How to spot a scam email', uz: 'Firibgar xatini qanday tanish mumkin' },
    parts: [
      {
        words: 'trap',
        type: 'chain',
        word: { ru: 'приз', en: 'a prize', uz: 'sovgʻa' },
        marks: 'spam',
        steps: [
          { text: { ru: 'Приз', en: 'A prize', uz: 'Sovgʻa' }, tone: 'in', icon: 'trophy' },
          { text: { ru: 'Спешка', en: 'A rush', uz: 'Shoshilish' }, tone: 'step', icon: 'clock' },
          { text: { ru: 'Пароль', en: 'Your password', uz: 'Parol' }, tone: 'wrong', icon: 'key' },
        ],
      },
      {
        words: 'trapHonest',
        type: 'compare',
        left: {
          title: { ru: 'Честное письмо', en: 'An honest email', uz: 'Haqiqiy xat' },
          tone: 'out',
          points: [
            { text: { ru: 'Знает тебя по имени', en: 'Knows your name', uz: 'Ismingni biladi' }, sign: 'plus' },
            { text: { ru: 'Не торопит', en: 'Gives you time', uz: 'Shoshirmaydi' }, sign: 'plus' },
          ],
        },
        right: {
          title: { ru: 'Ловушка', en: 'A trap', uz: 'Tuzoq' },
          tone: 'wrong',
          points: [
            { text: { ru: 'Просит пароль', en: 'Asks for a password', uz: 'Parol soʻraydi' }, sign: 'minus' },
            { text: { ru: 'Кричит: «!!!»', en: 'Shouts: “!!!”', uz: 'Baqiradi: «!!!»' }, sign: 'minus' },
          ],
        },
      },
      {
        words: 'trapDelete',
        type: 'note',
        word: { ru: 'удали', en: 'delete', uz: 'oʻchirib' },
        sticker: 'check',
        text: { ru: 'Не отвечай. Удали.', en: "Don't answer. Delete it.", uz: 'Javob berma. Oʻchirib tashla.' },
      },
    ],
  },
  {
    sample: 'list',
    spot: 'overdue',
    title: { ru: 'Жизнь счёта', en: 'The life of an invoice', uz: 'Hisobning hayoti' },
    heading: { ru: 'Почему счёт просрочен', en: 'Why an invoice is overdue', uz: 'Nega hisobning muddati oʻtgan' },
    parts: [
      {
        words: 'dueDay',
        type: 'timeline',
        points: [
          { at: { ru: '1 июня', en: '1 June', uz: '1-iyun' }, text: { ru: 'Отправлен', en: 'Sent', uz: 'Yuborildi' }, icon: 'mail' },
          { at: { ru: '15 июня', en: '15 June', uz: '15-iyun' }, text: { ru: 'Срок оплаты', en: 'Due', uz: 'Toʻlov kuni' }, icon: 'calendar' },
          { at: { ru: '16 июня', en: '16 June', uz: '16-iyun' }, text: { ru: 'Просрочен', en: 'Overdue', uz: 'Muddati oʻtdi' }, icon: 'warning' },
        ],
      },
      {
        words: 'dueMissed',
        type: 'number',
        word: { ru: 'денег', en: 'money', uz: 'pul' },
        marks: 'overdue',
        value: '86.00',
        text: { ru: 'ещё не пришли', en: 'have not come in yet', uz: 'hali kelmadi' },
      },
      {
        words: 'dueRemind',
        type: 'list',
        items: [
          { ru: 'Напомни письмом', en: 'Send a reminder', uz: 'Xat bilan eslat' },
          { ru: 'Через неделю позвони', en: 'Phone a week later', uz: 'Bir haftadan keyin telefon qil' },
          { ru: 'Предложи платить по частям', en: 'Offer to pay in parts', uz: 'Boʻlib toʻlashni taklif qil' },
        ],
      },
    ],
  },
  {
    sample: 'form',
    spot: 'name',
    title: { ru: 'Один клиент', en: 'One customer', uz: 'Bitta mijoz' },
    heading: { ru: 'Куда идут эти данные', en: 'Where this information goes', uz: 'Bu maʼlumotlar qayerga boradi' },
    parts: [
      {
        words: 'fieldsUse',
        type: 'tree',
        root: { ru: 'Клиент', en: 'Customer', uz: 'Mijoz' },
        rootIcon: 'person',
        branches: [
          { text: { ru: 'Счета', en: 'Invoices', uz: 'Hisoblar' }, icon: 'doc', leaves: [{ ru: 'имя', en: 'name', uz: 'ism' }, { ru: 'страна', en: 'country', uz: 'mamlakat' }] },
          { text: { ru: 'Письма', en: 'Letters', uz: 'Xatlar' }, icon: 'mail', leaves: [{ ru: 'почта', en: 'e-mail', uz: 'pochta' }] },
          { text: { ru: 'Звонки', en: 'Calls', uz: 'Qoʻngʻiroqlar' }, icon: 'phone', leaves: [{ ru: 'телефон', en: 'phone', uz: 'telefon' }] },
        ],
      },
      {
        words: 'fieldsNews',
        type: 'row',
        marks: 'news',
        items: [
          { tick: true },
          { word: { ru: 'галочка', en: 'ticked', uz: 'belgi' } },
          { arrow: true },
          { box: { ru: '12 писем в год', en: '12 emails a year', uz: 'yiliga 12 ta xat' }, tone: 'out', icon: 'mail' },
        ],
      },
      { words: 'fieldsAsk', type: 'callout', text: { ru: 'Сначала спроси клиента!', en: 'Ask the customer first!', uz: 'Avval mijozdan soʻra!' } },
    ],
  },
  {
    sample: 'editor',
    spot: 'letter',
    title: { ru: 'Понятное письмо', en: 'A clear letter', uz: 'Tushunarli xat' },
    heading: { ru: 'Как написать понятно', en: 'How to write a clear letter', uz: 'Tushunarli xat qanday yoziladi' },
    parts: [
      {
        words: 'clearFirst',
        type: 'layers',
        layers: [
          { text: { ru: 'Главное', en: 'The main thing', uz: 'Asosiy gap' }, tone: 'out' },
          { text: { ru: 'Что сделать', en: 'What to do', uz: 'Nima qilish kerak' }, tone: 'step' },
          { text: { ru: 'Подробности', en: 'The details', uz: 'Tafsilotlar' }, tone: 'plain' },
        ],
      },
      { words: 'clearBold', type: 'callout', marks: 'day', text: { ru: 'Одного слова достаточно!', en: 'One bold word is enough!', uz: 'Bitta soʻz yetarli!' } },
    ],
  },
  {
    sample: 'invoice',
    spot: 'customer',
    title: { ru: 'Новый счёт', en: 'A new invoice', uz: 'Yangi hisob' },
    heading: { ru: 'Что нужно счёту', en: 'What an invoice needs', uz: 'Hisobga nima kerak' },
    parts: [
      {
        words: 'billNeeds',
        type: 'row',
        marks: 'customer',
        items: [
          { box: { ru: 'Кто', en: 'Who', uz: 'Kim' }, tone: 'in', icon: 'person' },
          { box: { ru: 'Сколько', en: 'How much', uz: 'Qancha' }, tone: 'in', icon: 'coin' },
          { arrow: true },
          { box: { ru: 'Счёт', en: 'Invoice', uz: 'Hisob' }, tone: 'out', icon: 'doc' },
        ],
      },
      { words: 'dueDay', type: 'note', text: { ru: 'Обычно дают две недели', en: 'Two weeks are usual', uz: 'Odatda ikki hafta beriladi' } },
    ],
  },
  {
    sample: 'terminal',
    spot: 'shell',
    title: { ru: 'Терминал', en: 'The terminal', uz: 'Terminal' },
    heading: { ru: 'Как работает терминал', en: 'How a terminal works', uz: 'Terminal qanday ishlaydi' },
    parts: [
      {
        words: 'shellFolder',
        type: 'tree',
        root: { ru: 'Твоя папка', en: 'Your folder', uz: 'Sening jilding' },
        rootIcon: 'folder',
        branches: [{ text: 'letter.txt', icon: 'doc' }, { text: 'invoices.csv', icon: 'chart' }, { text: 'photos', icon: 'image' }],
      },
      {
        words: 'shellCommand',
        type: 'chain',
        steps: [
          { text: 'ls', tone: 'in', icon: 'code' },
          { text: 'Enter', tone: 'step', icon: 'bolt' },
          { text: { ru: 'Ответ', en: 'The answer', uz: 'Javob' }, tone: 'out', icon: 'doc' },
        ],
      },
    ],
  },
  {
    sample: 'signin',
    spot: 'password',
    title: { ru: 'Хороший пароль', en: 'A good password', uz: 'Yaxshi parol' },
    heading: { ru: 'Какой пароль хороший', en: 'What makes a password good', uz: 'Qanday parol yaxshi' },
    parts: [
      {
        words: 'passwordGood',
        type: 'compare',
        marks: 'password',
        left: {
          title: { ru: 'Хороший', en: 'Good', uz: 'Yaxshi' },
          tone: 'out',
          points: [{ text: { ru: 'Четыре слова', en: 'Four words', uz: 'Toʻrtta soʻz' }, sign: 'plus' }],
        },
        right: {
          title: { ru: 'Плохой', en: 'Bad', uz: 'Yomon' },
          tone: 'wrong',
          points: [{ text: '123456', sign: 'minus' }],
        },
      },
    ],
  },
]

const ASKS_TO_DRAW = /draw|нарисуй|chiz/i

/** Explains something of the sample window in front on a board. */
export class Explainer {
  constructor(private readonly screen: PracticeScreen) {}

  /** False when the question asks for something else. */
  answer(turn: Turn, question: string): boolean {
    const { image, lang } = turn
    if (!image || !ASKS_TO_DRAW.test(question)) return false
    const found = EXPLANATIONS.find(({ sample }) => sample === this.screen.front)
    if (!found) return false
    const { sample, spot, title, heading, parts } = found
    const find = (name: string) => this.screen.find(sample, name, image) ?? undefined
    const seen = [spot, ...parts.flatMap(({ marks }) => marks ?? [])].flatMap((name) => find(name) ?? [])
    const boardId = turn.board({
      title: title[lang],
      heading: heading[lang],
      lines: 8,
      // It may be gone, such as a letter that the person was told to delete.
      subject: seen.length > 0 ? boxOf(seen) : undefined,
      parts: parts.map(({ words, word, marks, ...fields }) => {
        const target = marks && find(marks)
        return [
          {
            ...(inLanguage(fields, lang) as Pick<Part, 'type'>),
            ...(word && { anchor: { at: offsetOf(word[lang], sentence(words, lang)) } }),
            ...(target && { mark: { kind: 'region', target: { imageId: image.id, ...target }, image } }),
          },
        ]
      }),
    })
    parts.forEach(({ words }, part) => turn.say(sentence(words, lang), { board: { boardId, part } }))
    return true
  }
}

function offsetOf(word: string, text: string): number {
  const at = text.indexOf(word)
  if (at < 0) throw new Error(`"${text}" has no "${word}"`)
  const before = text.slice(0, at)
  return [...before].length
}

/** The same with each text in one language. */
function inLanguage(value: unknown, lang: Lang): unknown {
  if (Array.isArray(value)) return value.map((item) => inLanguage(item, lang))
  if (typeof value !== 'object' || value === null) return value
  if (lang in value) return (value as Text)[lang]
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, inLanguage(member, lang)]))
}
