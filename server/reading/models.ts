import { readFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import type { Canvas } from '@napi-rs/canvas';
import { env, InferenceSession, Tensor } from 'onnxruntime-web';

/** More threads only wait for each other as soon as the machine has other work. */
const MOST_THREADS = 2;

/** Asks a model also for what it sees before it decides. Its format takes one more output, by its name, at the end of the file. */
const alsoTelling = (name: string) =>
  Buffer.from([0x3a, name.length + 4, 0x62, name.length + 2, 0x0a, name.length, ...Buffer.from(name)]);

/** A model that sees something in pictures. */
export function openModel(path: string, seen?: string) {
  env.wasm.numThreads = Math.min(MOST_THREADS, availableParallelism());
  // A thread that has nothing to do leaves its core to others.
  const extra = { session: { intra_op: { allow_spinning: '0' } } };
  const file = Buffer.concat([readFileSync(path), ...(seen ? [alsoTelling(seen)] : [])]);
  return InferenceSession.create(new Uint8Array(file), { extra, logSeverityLevel: 3 });
}

/** Each colour in a plane of its own, blue first. */
export function valuesOf(canvas: Canvas, mean: number[], spread: number[]) {
  const { width, height } = canvas;
  const { data } = canvas.getContext('2d').getImageData(0, 0, width, height);
  const area = width * height;
  const values = new Float32Array(3 * area);
  for (let color = 0; color < 3; color++)
    for (let at = 0; at < area; at++)
      values[color * area + at] =
        ((data[4 * at + 2 - color] ?? 0) / 255 - (mean[color] ?? 0)) / (spread[color] ?? 1);
  return new Tensor('float32', values, [1, 3, height, width]);
}

/** What a model tells, and what it saw before, if it was asked for that. */
export async function run(model: InferenceSession, values: Tensor) {
  const [input = ''] = model.inputNames;
  const answers = await model.run({ [input]: values });
  const [told, seen] = model.outputNames.map((name) => answers[name]);
  return { data: told?.data as Float32Array, dims: told?.dims ?? [], seen: seen?.data as Float32Array };
}
