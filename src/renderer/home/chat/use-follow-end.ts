import { useCallback, useLayoutEffect, type RefObject } from 'react'

/** So near to the end one still reads the newest. */
const SLACK_PX = 24

/**
 * Keeps the end of a scrolling lane in view while it grows and shrinks. Once the person has scrolled up to read, what they
 * read stays in its place, whatever comes in above or below. The lane counts its scrolling from the end (`column-reverse`);
 * its only child holds its entries, each marked `data-entry`. Returns what goes back to the end.
 */
export function useFollowEnd(lane: RefObject<HTMLElement | null>): () => void {
  useLayoutEffect(() => {
    const scroller = lane.current
    const content = scroller?.firstElementChild
    if (!scroller || !content) return
    let read: { entry: HTMLElement; top: number } | undefined

    const remember = () => {
      const entries = [...content.querySelectorAll<HTMLElement>(':scope > [data-entry]')]
      const entry = entries.find(({ offsetTop, offsetHeight }) => offsetTop + offsetHeight > scroller.scrollTop)
      read = entry && { entry, top: entry.offsetTop - scroller.scrollTop }
    }
    // After the layout and before the picture, so that nothing is ever seen out of its place.
    const observer = new ResizeObserver(() => {
      if (scroller.scrollTop >= -SLACK_PX) scroller.scrollTop = 0
      else if (read?.entry.isConnected) scroller.scrollTop = read.entry.offsetTop - read.top
      remember()
    })
    observer.observe(scroller)
    observer.observe(content)
    scroller.addEventListener('scroll', remember, { passive: true })
    return () => {
      observer.disconnect()
      scroller.removeEventListener('scroll', remember)
    }
  }, [lane])

  return useCallback(() => void lane.current?.scrollTo({ top: 0 }), [lane])
}
