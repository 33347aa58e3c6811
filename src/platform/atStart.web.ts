// A browser lacks nothing, and starts the app only with its page.
export {};
