import { CAPTURE_TIMEOUT_MS } from '../src/main/capture/screen-capture'

/** On a busy machine a picture of the desktop may take longer than the app waits for one: in a test it waits without end. */
export const patientCapture = `
  const { setTimeout } = globalThis
  const patient = (work, ms, ...args) => setTimeout(work, ms === ${CAPTURE_TIMEOUT_MS} ? 2 ** 31 - 1 : ms, ...args)
  globalThis.setTimeout = Object.assign(patient, setTimeout)`

/** Breaks the system so that no picture of the screen ever comes: a question that needs one does not go. */
export const noPicture = `
  import { desktopCapturer } from 'electron'
  desktopCapturer.getSources = () => new Promise(() => {})`

/** A picture of the screen comes a second after it was taken. */
export const slowPicture = `
  import { desktopCapturer } from 'electron'
  const { getSources } = desktopCapturer
  desktopCapturer.getSources = async (options) => {
    const sources = await getSources(options)
    await new Promise((resolve) => setTimeout(resolve, 1000))
    return sources
  }`
