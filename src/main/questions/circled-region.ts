import type { Point, Rect } from '../../shared/geometry'
import type { Capture } from '../capture'
import { CrossedLoop } from './crossed-loop'
import { NearClosedLoop } from './near-closed-loop'

/** Room around what was circled, on every side, as a share of its longer side. */
const SCRIBBLE_PAD = 0.15

/**
 * Finds the last loop that the pointer draws, whether its way crosses itself or only comes back near its start. It looks
 * while the pointer draws: at the release, a long scribble would hold up the question.
 */
export class CircledRegion {
  readonly #crossed = new CrossedLoop()
  #nearClosed = new NearClosedLoop()

  add(point: Point): void {
    if (this.#crossed.add(point)) this.#nearClosed = new NearClosedLoop()
    this.#nearClosed.add(point)
  }

  /** The pointer's way is over: answers the loop's box. */
  end(): Rect | null {
    return this.#nearClosed.end() ?? this.#crossed.region
  }
}

/** What to cut out of the display's screenshot, in its own pixels; null when the region is not on that display. */
export function scribbleCropRect(region: Rect, { display: { bounds }, image }: Pick<Capture, 'display' | 'image'>): Rect | null {
  const isOnDisplay =
    overlaps(region.x, region.width, bounds.x, bounds.width) && overlaps(region.y, region.height, bounds.y, bounds.height)
  if (!isOnDisplay) return null
  const pixels = image.getSize().width / bounds.width
  const pad = SCRIBBLE_PAD * Math.max(region.width, region.height)
  return {
    x: (region.x - pad - bounds.x) * pixels,
    y: (region.y - pad - bounds.y) * pixels,
    width: (region.width + 2 * pad) * pixels,
    height: (region.height + 2 * pad) * pixels,
  }
}

/** A region that only touches the display's edge does not count; one without a size does on the first row or column. */
function overlaps(start: number, size: number, from: number, length: number): boolean {
  return start < from + length && (size > 0 ? start + size > from : start >= from)
}
