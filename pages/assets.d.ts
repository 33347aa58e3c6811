/**
 * Types the asset imports: a .ttf gives its address, a .css its text, the others their bytes.
 */
declare module '*.ttf' {
  const address: string;
  export default address;
}
declare module '*.css' {
  const text: string;
  export default text;
}
declare module '*.wasm' {
  const content: Uint8Array;
  export default content;
}
declare module '*.pfb' {
  const content: Uint8Array;
  export default content;
}
