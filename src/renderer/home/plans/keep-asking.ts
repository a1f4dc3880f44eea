const RETRY_MS = 5_000

/**
 * Asks now, again for as long as no answer comes, and whenever Home shows again, which stays on its view while it is
 * hidden. `ask` says whether there was an answer. Returns what ends it.
 */
export function keepAsking(ask: () => Promise<boolean>): () => void {
  let isOver = false
  let retry: ReturnType<typeof setTimeout> | undefined
  async function askNow() {
    const isAnswered = await ask()
    clearTimeout(retry)
    if (!isAnswered && !isOver) retry = setTimeout(askAgain, RETRY_MS)
  }
  const askAgain = () => void (document.hidden || askNow())
  void askNow()
  document.addEventListener('visibilitychange', askAgain)
  return () => {
    isOver = true
    clearTimeout(retry)
    document.removeEventListener('visibilitychange', askAgain)
  }
}
