declare module '*.wasm' {
  const address: string;
  export default address;
}
declare module '*.ttf' {
  const file: number;
  export default file;
}

/** Where the drawing library looks for its engine in a browser. */
declare var CanvasKit: import('canvaskit-wasm').CanvasKit | undefined;
