import type { CanvasKit } from 'canvaskit-wasm';
import program from 'canvaskit-wasm/bin/full/canvaskit.wasm';

let engine: Promise<CanvasKit> | undefined;

async function startEngine() {
  const { default: start } = await import('canvaskit-wasm/bin/full/canvaskit');
  return start({ locateFile: () => program });
}

/** A browser fetches the canvas itself too, and before all that draws on it. */
export async function loadDrawings() {
  engine ??= startEngine();
  try {
    globalThis.CanvasKit = await engine;
  } catch (error) {
    engine = undefined;
    throw error;
  }
  return import('./drawings');
}
