interface WhereWhenProps {
  /** May be empty. */
  app: string
  when: string
  className: string
}

/** The app that something was asked in, and when. A long name makes room for the time. */
export function WhereWhen({ app, when, className }: WhereWhenProps) {
  return (
    <span className={`home-where ${className}`}>
      {app && <span>{app}</span>}
      <span>{when}</span>
    </span>
  )
}
