import type { UiLang } from '@tovrane/i18n'
import { clipboard, ClipboardItem, type NativeImage, type WebContents } from 'electron'
import { placeInPicture } from '../../shared/board-overlay'
import { toLocalRect, wholePoints } from '../../shared/geometry'
import { inTime } from '../clock'
import { errorName } from '../events'
import { traceError } from '../run'
import { sameBounds } from '../windows'
import { boardFileNames, saveNewFile } from './board-file'
import type { ShownBoard } from './shown-board'

/** An overlay that never answered would otherwise show nothing but the board for good. */
const CAPTURE_MAX_MS = 2000
/** On a busy computer it takes its time to draw; until then nothing is missing from the screen. */
const ALONE_MAX_MS = 10_000
/** While it is drawn, or dragged, the paper may be another by the time its picture is there. */
const MOST_TRIES = 4

interface BoardExportPorts {
  current(): ShownBoard | null
  /** Leaves out all that its overlay draws besides. Resolves once the screen shows it so. */
  showAlone(board: ShownBoard): Promise<void>
  showAll(board: ShownBoard): void
  /** The page that draws on a display; null when there is none. */
  pageOn(displayId: string): Pick<WebContents, 'capturePage'> | null
  downloads(): string
  uiLang(): UiLang
  log(line: string): void
}

type Trouble = 'timeout' | 'NoOverlay' | 'NoImage' | 'NoFreeName' | 'BoardGone'

class ExportError extends Error {
  constructor(override readonly name: Trouble) {
    super(name)
  }
}

/** Takes the board out of the app, as a picture. Each answers whether it did. */
export function createBoardExport(ports: BoardExportPorts) {
  const { current, showAlone, showAll, pageOn, log } = ports
  /** One at a time: each clears the screen around the board. */
  let photographed: Promise<unknown> = Promise.resolve()

  async function pictureOf(board: ShownBoard): Promise<Buffer<ArrayBuffer>> {
    for (let tries = 1; tries <= MOST_TRIES; tries++) {
      const image = await photograph(board)
      if (current() !== board || !board.isSeen) break
      if (!image) continue
      if (image.isEmpty()) throw new ExportError('NoImage')
      return Buffer.from(image.toPNG())
    }
    throw new ExportError('BoardGone')
  }

  /** Null when the paper has changed meanwhile. */
  async function photograph(board: ShownBoard): Promise<NativeImage | null> {
    const { id, bounds } = board.display
    const page = pageOn(id)
    if (!page) throw new ExportError('NoOverlay')
    const late = () => new ExportError('timeout')
    try {
      await inTime(ALONE_MAX_MS, showAlone(board), late)
      const { rect } = board
      const place = wholePoints(toLocalRect(placeInPicture(rect, bounds), bounds))
      const image = await inTime(CAPTURE_MAX_MS, page.capturePage(place), late)
      return sameBounds(board.rect, rect) ? image : null
    } finally {
      showAll(board)
    }
  }

  async function take(what: 'copy' | 'save', use: (board: ShownBoard, png: Buffer<ArrayBuffer>) => Promise<void>): Promise<boolean> {
    const board = current()
    if (!board?.isSeen) return false
    try {
      const taking = photographed.then(() => pictureOf(board))
      photographed = taking.catch(() => {})
      await use(board, await taking)
      return true
    } catch (error) {
      log(`[board] ${what} failed ${errorName(error)}`)
      traceError(error)
      return false
    }
  }

  return {
    /** Resolves when no picture is being taken any more. */
    photographed: () => photographed,

    /** Puts it on the clipboard, its words beside the picture. */
    copy: () =>
      take('copy', async (board, png) => {
        const forms = { 'text/plain': board.text, 'image/png': new Blob([png], { type: 'image/png' }) }
        await clipboard.write([new ClipboardItem(forms)])
      }),

    /** Saves it among the person's downloads. */
    save: () =>
      take('save', async (board, png) => {
        const path = await saveNewFile(ports.downloads(), boardFileNames(board.title, ports.uiLang()), png)
        if (path === null) throw new ExportError('NoFreeName')
        log('[board] saved')
      }),
  }
}
