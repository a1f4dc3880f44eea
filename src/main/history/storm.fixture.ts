import type { ClientMessage, ServerMessage, TurnId } from '@tovrane/protocol'
import type { ReturnedQuestion } from '../../shared/ask-messages'
import type { ConversationView, HistorySnapshot } from '../../shared/history'
import * as calls from '../../shared/history-messages'
import type { PageCall } from '../../shared/messages'
import type { AuthFetch } from '../auth'
import { pause } from '../clock'
import { createEmitter } from '../events'
import type { Asked, Question } from '../questions'
import { ask, say, step } from './session.fixture'
import { startHistory } from './start'
import { isStored, StormServer, type Kept } from './storm-server.fixture'

const PEOPLE = ['Anna', 'Boris'] as const
type Person = (typeof PEOPLE)[number]

/** What the core answers Home's page, by the name of the call. */
export type PageAnswers = Map<string, (payload: unknown) => unknown>

/** One stay of a person at this computer: the next one is told nothing of it. */
class Stay {
  readonly asked: string[] = []
  /** The titles of what was deleted here. */
  readonly deleted = new Set<string>()
  /** The ids that the app was told to be gone. */
  readonly gone = new Set<string>()
  readonly requests = new Set<string>()
  mayDelete = false
  /** The conversations that are being deleted, and those that the app has looked into. */
  readonly deleting: string[] = []
  readonly lookedInto = new Set<string>()
  /** Where the server puts the next question. */
  open: Kept | null = null

  constructor(readonly person: Person) {}
}

/**
 * Two people who take turns at one computer, a server whose answers come late or are lost, and other devices that ask and
 * delete as well. Writes down whatever Home is told that it never may be.
 */
export class HistoryStorm {
  readonly faults: string[] = []
  readonly story: string[] = []
  readonly #servers: Record<Person, StormServer>
  #stay: Stay | null = null
  #calm = false
  #turnId = 0
  #homeShows = false
  #shown: HistorySnapshot = { conversations: [] }
  /** Where the app can know that a question has been put. */
  readonly #places = new Map<number, string>()
  /** Of these the app has a good answer, or a lost one, and can't know better until it asks again. */
  readonly #uncertain = new Set<string>()
  readonly #client = {
    sent: storming<[ClientMessage]>(),
    message: storming<[ServerMessage]>(),
    status: storming<['online']>(),
  }
  readonly #signIn = storming<[boolean]>()
  readonly #opened = storming<[]>()
  readonly #question = storming<[Question]>()
  readonly #turnEnd = storming<[TurnId]>()
  readonly #history: ReturnType<typeof startHistory>

  constructor(
    private readonly random: () => number,
    private readonly answers: PageAnswers,
  ) {
    const clears = random() < 0.7
    this.#servers = { Anna: new StormServer(clears), Boris: new StormServer(clears) }
    for (const person of PEOPLE) for (let n = 0; n < 11; n++) this.#servers[person].keep(`${person} of old`)
    this.#history = startHistory({
      client: { on: (event, listener) => this.#client[event as 'message'].on(listener as () => void) },
      home: { shown: () => (this.#homeShows ? { view: 'chat' } : null), onOpened: this.#opened.on, sendToPage: ({ name }, payload) => this.#hear(name, payload) },
      signIn: { signedIn: () => this.#stay !== null, onChange: this.#signIn.on },
      authFetch: this.#fetch,
      questions: { onChange: this.#question.on },
      onTurnEnd: this.#turnEnd.on,
    })
  }

  step(): void {
    if (!this.#stay && this.random() < 0.5) return this.#changePerson()
    const someId = this.#any(this.#shown.conversations)?.id ?? 'none'
    const events = [
      () => this.#client.status.emit('online'),
      () => this.#moveHome(),
      () => this.#elsewhere(),
      () => this.#elsewhere(),
      () => this.#ask(),
      () => this.#ask(),
      () => this.#call(calls.readMoreHistory, true),
      () => this.#call(calls.readConversation, someId),
      () => this.#call(calls.readConversation, someId),
      () => this.#call(calls.readEarlierEntries, someId),
      () => this.#remove(someId),
      () => this.#client.sent.emit({ type: 'cancel' }),
      () => this.random() < 0.2 && this.#clear(),
      () => this.random() < 0.3 && this.#changePerson(),
    ]
    void this.#any(events)()
  }

  /** The network is good again and nothing else happens: Home has to come to what the server has. */
  async calm(pass: (ms: number) => Promise<unknown>): Promise<void> {
    this.#calm = true
    await pass(60_000)
    if (this.#stay && this.#homeShows && this.#shown.unread) this.#fault('the list is not asked for again')
    if (!this.#stay) this.#changePerson()
    if (this.#homeShows) this.#moveHome()
    this.#moveHome()
    await pass(5_000)
    for (let page = 0; page < 50 && this.#shown.more; page++) {
      void this.#call(calls.readMoreHistory, true)
      await pass(5_000)
    }
    const copies = new Set<string>()
    // What another device has deleted shows itself once it is opened.
    for (const { id } of this.#shown.conversations) {
      const reading = this.#call(calls.readConversation, id)
      await pass(5_000)
      const asked = (await reading)?.entries.filter(({ text }) => this.#stay?.asked.includes(text)) ?? []
      if (isStored(id)) continue
      for (const place of new Set(asked.map(({ turnId }) => this.#places.get(turnId) ?? ''))) {
        if (place && copies.has(place)) this.#fault(`${place} shows in two conversations`)
        copies.add(place)
      }
    }
    this.#compare(copies)
    this.#history.stop()
  }

  #compare(copies: Set<string>): void {
    if (!this.#stay) return
    const { person, deleted } = this.#stay
    const server = this.#servers[person]
    const shown = this.#shown.conversations.map(({ id }) => id)
    if (this.#shown.more || this.#shown.unread) this.#fault('the list has no end')
    for (const { id, title, entries } of server.kept) {
      if (!shown.includes(id) && !copies.has(id)) this.#fault(`${id} is stored and not shown`)
      // With what was asked in it elsewhere it may stay.
      if (deleted.has(title) && entries.every(({ text }) => deleted.has(text))) this.#fault(`"${title}" is still stored`)
    }
    for (const id of shown) {
      if (copies.has(id)) this.#fault(`${id} is shown beside its copy`)
      if (isStored(id) && !server.has(id) && !this.#uncertain.has(id)) this.#fault(`${id} is shown and not stored`)
    }
  }

  #changePerson(): void {
    this.#stay = this.#stay ? null : new Stay(this.#any(PEOPLE))
    this.#tell(this.#stay ? `${this.#stay.person} signs in` : 'signs out')
    this.#signIn.emit(this.#stay !== null)
  }

  #moveHome(): void {
    this.#homeShows = !this.#homeShows
    if (this.#homeShows) this.#opened.emit()
  }

  async #ask(): Promise<void> {
    const stay = this.#stay
    if (!stay) return
    const { person } = stay
    const turnId = ++this.#turnId
    const question = ask(turnId, `${person} ${turnId}`)
    this.#tell(`asks ${turnId}`)
    stay.asked.push(question.text)
    if (this.random() < 0.5 && !(await this.#type(question, stay))) return
    this.#question.emit({ ...question, from: 'home', stage: 'sent' })
    await this.#wait()
    const server = this.#servers[person]
    // It may go on with one that it has kept for long.
    if (!stay.open || !server.has(stay.open.id)) stay.open = (this.random() < 0.3 && this.#any(server.kept)) || server.keep(question.text, 0)
    else if (this.random() < 0.2) stay.open = server.keep(question.text, 0)
    server.grow(stay.open, question)
    const { id, title } = stay.open
    // Home finds it also when the connection is lost before the server tells of it.
    if (title === question.text) this.#places.set(turnId, id)
    if (this.random() < 0.1) return this.#tell(`${turnId} is in ${id}, and Home never hears of it`)
    for (const message of [{ type: 'conversation', turnId, conversationId: id } as const, say(turnId, 0, `${person}.`), step(turnId, 0)]) {
      await this.#wait()
      if (stay !== this.#stay) return
      if (message.type === 'conversation') this.#places.set(turnId, id)
      this.#tell(`hears "${message.type}" of ${turnId}, which is in ${id}`)
      this.#client.message.emit(message)
    }
  }

  /** A typed question shows at once. It is written later, or comes back to who typed it. Answers whether it goes on. */
  async #type(question: Asked, stay: Stay): Promise<boolean> {
    this.#question.emit({ ...question, from: 'home', stage: 'leaving' })
    if (this.#shown.conversations.length === 0) this.#fault(`"${question.text}" is asked and not shown`)
    await this.#wait()
    // A newer question cuts it short.
    if (stay === this.#stay && question.turnId === this.#turnId && this.random() < 0.7) return true
    this.#tell(`${question.turnId} is not written`)
    this.#turnEnd.emit(question.turnId)
    return false
  }

  #hear(name: string, payload: unknown): void {
    if (name === calls.historyState.changed.name) return this.#see(payload as HistorySnapshot)
    const { text } = payload as ReturnedQuestion
    if (!this.#stay?.asked.includes(text)) this.#fault(`"${text}" comes back to somebody else`)
  }

  /** Another device of one of them. */
  #elsewhere(): void {
    const person = this.#any(PEOPLE)
    const server = this.#servers[person]
    const one = this.#any(server.kept)
    const change = this.random()
    if (!one || change < 0.4) return this.#tell(`elsewhere ${server.keep(`${person} elsewhere`).id}`)
    if (change < 0.7) return server.grow(one, { turnId: 1, text: 'elsewhere' })
    this.#tell(`elsewhere without ${one.id}`)
    server.serve('DELETE', one.id, null)
  }

  async #remove(id: string): Promise<void> {
    const stay = this.#stay
    if (stay) stay.mayDelete = true
    const title = this.#shown.conversations.find((one) => one.id === id)?.title ?? ''
    stay?.deleting.push(id)
    const left = await this.#call(calls.removeConversation, id)
    stay?.deleting.splice(stay.deleting.indexOf(id), 1)
    if (!left || stay !== this.#stay) return
    stay?.gone.add(id)
    if (stay?.asked.includes(title)) stay.deleted.add(title)
  }

  async #clear(): Promise<void> {
    const stay = this.#stay
    if (stay) stay.mayDelete = true
    const before = new Set(stay?.asked)
    stay?.deleting.push('all')
    const left = await this.#call(calls.clearHistory, true)
    stay?.deleting.splice(stay.deleting.indexOf('all'), 1)
    if (!left || !stay || stay !== this.#stay) return
    for (const title of before) stay.deleted.add(title)
    const askedSince = ({ title }: { title: string }) => stay.asked.includes(title) && !before.has(title)
    if (!left.conversations.every(askedSince)) this.#fault('something is left after everything was deleted')
  }

  async #call<T extends {}, Answer>({ name }: PageCall<T, Answer>, payload: T): Promise<Answer | null> {
    this.#tell(`${name} ${String(payload)}`)
    const answer = (await this.answers.get(name)?.(payload)) as Answer & (HistorySnapshot | ConversationView | null)
    if (answer && 'conversations' in answer) this.#see(answer)
    else if (answer) this.#read(answer)
    return answer
  }

  #see(snapshot: HistorySnapshot): void {
    this.#shown = snapshot
    const ids = snapshot.conversations.map(({ id }) => id)
    if (new Set(ids).size < ids.length) this.#fault('a conversation is listed twice')
    for (const conversation of snapshot.conversations) this.#look(conversation)
  }

  #read(view: ConversationView): void {
    this.#look(view)
    const entries = view.entries.flatMap((entry) => (entry.kind === 'user' ? [`${entry.turnId} ${entry.text}`] : []))
    const once = entries.filter((entry) => !entry.endsWith('elsewhere'))
    if (new Set(once).size < once.length) this.#fault(`${view.id} has entries ${entries.join()}`)
  }

  #look({ id, title }: { id: string; title: string }): void {
    const { person, gone } = this.#stay ?? {}
    if (!person || !title.startsWith(person)) this.#fault(`${person ?? 'nobody'} sees "${title}"`)
    if (gone?.has(id)) this.#fault(`${id} is back`)
  }

  readonly #fetch: AuthFetch = async (path, { method = 'GET' } = {}) => {
    const stay = this.#stay
    if (!stay) return new Response(null, { status: 401 })
    const { pathname, searchParams } = new URL(path, 'http://server')
    const id = pathname.split('/')[2]
    const server = this.#servers[stay.person]
    const call = `${method} ${path}`
    if (method === 'DELETE' && !stay.mayDelete) this.#fault(`${call} was asked by nobody`)
    if (id && method === 'DELETE') this.#checkDeletion(stay, server, id)
    if (id && method === 'GET' && stay.requests.has(call)) this.#fault(`${call} goes out twice at once`)
    stay.requests.add(call)
    try {
      await this.#wait()
      this.#mayFail()
      const { status, body, gone = [] } = server.serve(method, id, searchParams.get('before'))
      await this.#wait()
      this.#mayFail()
      for (const one of gone) stay.gone.add(one)
      this.#tell(`${call}: ${status}`)
      if (id && method === 'GET' && status === 200) this.#uncertain.add(id)
      if (id) stay.lookedInto.add(id)
      if (method === 'DELETE') stay.requests.clear()
      return new Response(body && JSON.stringify(body), { status })
    } catch (error) {
      if (id) this.#uncertain.add(id)
      throw error
    } finally {
      stay.requests.delete(call)
    }
  }

  /** What was asked long ago goes only with a conversation that the person sees it in. */
  #checkDeletion({ deleting, lookedInto }: Stay, server: StormServer, id: string): void {
    const isOld = server.kept.some((one) => one.id === id && one.entries.some(({ text }) => text.startsWith('of old')))
    if (!isOld || deleting.includes(id) || deleting.includes('all')) return
    if (deleting.length === 0 || !lookedInto.has(id)) this.#fault(`${id} goes with all that was asked in it long ago`)
  }

  #mayFail(): void {
    if (!this.#calm && this.random() < 0.15) throw new TypeError('lost')
  }

  #wait(): Promise<void> {
    return pause(this.#calm ? 10 : Math.floor(this.random() ** 3 * 20_000))
  }

  #any<Item>(items: readonly Item[]): Item {
    return items[Math.floor(this.random() * items.length)] as Item
  }

  #fault(fault: string): void {
    this.#tell(`FAULT ${fault}`)
    this.faults.push(fault)
  }

  #tell(line: string): void {
    this.story.push(line)
  }
}

function storming<Args extends unknown[]>() {
  return createEmitter<Args>({
    onThrow(name) {
      throw new Error(`a listener threw ${name}`)
    },
  })
}
