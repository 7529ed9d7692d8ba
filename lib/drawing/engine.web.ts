import program from 'canvaskit-wasm/bin/full/canvaskit.wasm';

/** A browser fetches the canvas itself too, and before all that draws on it. */
export async function loadDrawings() {
  if (!globalThis.CanvasKit) {
    const { default: start } = await import('canvaskit-wasm/bin/full/canvaskit');
    globalThis.CanvasKit = await start({ locateFile: () => program });
  }
  return import('./drawings');
}
