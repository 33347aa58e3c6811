const Severity = { INFO: 'info', ERROR: 'error' } as const;

export type LogEntry = { tag: string; text: string; severity: (typeof Severity)[keyof typeof Severity] };

/** The log of one run; `onChange` gets all entries after each new one. */
export const createLog = (onChange: (entries: readonly LogEntry[]) => void) => {
  let entries: readonly LogEntry[] = [];
  const write = (severity: LogEntry['severity']) => (tag: string, text: string) => {
    entries = [...entries, { tag, text, severity }];
    onChange(entries);
  };
  return { i: write(Severity.INFO), e: write(Severity.ERROR) };
};
export type DiagnosticLog = ReturnType<typeof createLog>;

/** For support: everything. */
export const renderAll = (entries: readonly LogEntry[]) =>
  entries.map(({ tag, text, severity }) => `${tag} ${severity}: ${text}`).join('\n');

/** For the screen. The lines before an error say the same in a friendlier way. */
export const renderShown = (entries: readonly LogEntry[]) =>
  entries
    .filter(({ severity }) => severity !== Severity.ERROR)
    .map(({ text }) => text)
    .join('\n');
