/** Work of the script that needs no screen. While there is some, the app's timers run in the background as well. */
export const createTasks = (begin: (id: number, name: string) => void, changed: () => void) => {
  const running = new Map<number, () => void>();
  let last = 0;
  return {
    areRunning: () => running.size > 0,
    start(name: string, ended: () => void) {
      running.set(++last, ended);
      begin(last, name);
      changed();
    },
    finish(id: number) {
      const ended = running.get(id);
      running.delete(id);
      changed();
      ended?.();
    },
  };
};
export type Tasks = ReturnType<typeof createTasks>;
