interface HandBackPorts {
  /** In milliseconds. */
  now(): number
  /** How close together a press on the panel and the app's coming to the front belong to each other. */
  windowMs: number
  /** Gives the keyboard back to the app that the person is in. */
  giveBack(): void
  pointerOn(): boolean
  /** Keeps the app's ordinary windows behind the person's. */
  keepBehind(): void
}

/**
 * A press on a floating panel can make its whole app the active one, although the person only wanted the panel. Then the
 * keyboard goes back to where it was, whichever of the two comes first.
 */
export function createFocusHandBack({ now, windowMs, giveBack, pointerOn, keepBehind }: HandBackPorts) {
  let active = false
  let activeSince = -Infinity
  let clickedAt = -Infinity
  /** The panel is being dragged, which a hand-back would end. */
  let isHeld = false
  let isOwed = false
  const isRecent = (time: number) => now() - time < windowMs

  function handBack() {
    if (isHeld) isOwed = true
    else giveBack()
  }

  /** A press on the panel was handled. */
  function clicked() {
    clickedAt = now()
    if (active && isRecent(activeSince)) handBack()
  }

  return {
    clicked,
    /** The person drags the panel from now on. */
    grabbed(): void {
      isHeld = true
      clicked()
    },
    released(): void {
      isHeld = false
      if (isOwed) giveBack()
      isOwed = false
    },
    becameActive(): void {
      active = true
      activeSince = now()
      if (pointerOn()) keepBehind()
      if (isRecent(clickedAt)) handBack()
    },
    resigned(): void {
      active = false
    },
  }
}
