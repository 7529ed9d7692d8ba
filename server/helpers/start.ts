import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import type { Answer, Job } from './helper';

const LONGEST = 60_000;

export type Ended = { code: number | null; signal: string | null };
export type Helper = ReturnType<typeof startHelper>;

/** A helper's program as plain JavaScript: run as TypeScript it would take seconds to load its libraries. */
export async function helperCode() {
  const { outputFiles } = await build({
    entryPoints: [fileURLToPath(new URL('./helper.ts', import.meta.url))],
    bundle: true,
    packages: 'external',
    platform: 'node',
    format: 'esm',
    write: false,
  });
  return outputFiles[0]?.text ?? '';
}

/**
 * One process, which does one job at a time. It sees by itself that its code is a module: told so, it couldn't start
 * the threads that read pictures. What it unpacks goes with it, however it ends.
 */
export function startHelper(code: string, scratch: string, onEnd: () => void) {
  let settle: ((answer: Answer | Ended) => void) | undefined;
  const folder = mkdtempSync(join(scratch, 'helper-'));
  const child = spawn(process.execPath, ['--max-old-space-size=2048', '-'], {
    stdio: ['pipe', 'inherit', 'inherit', 'ipc'],
    serialization: 'advanced',
    env: { ...process.env, TMPDIR: folder },
  });
  const end = (code: number | null, signal: string | null) => {
    rmSync(folder, { recursive: true, force: true });
    onEnd();
    settle?.({ code, signal });
  };
  child.on('exit', end).on('error', () => end(0, null));
  child.on('message', (answer: Answer) => settle?.(answer));
  child.stdin?.on('error', () => {}).end(code);

  return {
    isIdle: () => !settle,
    do: (job: Job) =>
      new Promise<Answer | Ended>((resolve) => {
        const timer = setTimeout(() => child.kill('SIGUSR2'), LONGEST);
        settle = (answer) => {
          clearTimeout(timer);
          settle = undefined;
          resolve(answer);
        };
        child.send(job);
      }),
    end: () => child.kill(),
  };
}
