// The screens and windows that bring new files into the app.
export {};
