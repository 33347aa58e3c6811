declare module '*.ttf' {
  const address: string;
  export default address;
}
declare module '*.css' {
  const text: string;
  export default text;
}
