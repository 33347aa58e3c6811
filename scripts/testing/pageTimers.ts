// A page takes its timers along when it closes. Here they would keep the process of the tests from ending.
for (const name of ['setTimeout', 'setInterval'] as const) {
  const start = globalThis[name] as (...given: unknown[]) => NodeJS.Timeout;
  Object.assign(globalThis, { [name]: (...given: unknown[]) => start(...given).unref() });
}
