/** A page's timers need no help, and nothing starts it without its screen. */
export const NativeTimerInterceptor = { install: (options: { minDelayMs: number }) => {} };
export const HeadlessTasks = { register: (name: string, task: (input: unknown) => Promise<void>) => {} };
