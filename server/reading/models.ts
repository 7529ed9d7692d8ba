import { readFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { env, InferenceSession } from 'onnxruntime-web';

/** More threads only wait for each other as soon as the machine has other work. */
const MOST_THREADS = 2;

/** A model that sees something in pictures. */
export function openModel(path: string) {
  env.wasm.numThreads = Math.min(MOST_THREADS, availableParallelism());
  // A thread that has nothing to do leaves its core to others.
  const extra = { session: { intra_op: { allow_spinning: '0' } } };
  return InferenceSession.create(new Uint8Array(readFileSync(path)), { extra, logSeverityLevel: 3 });
}
