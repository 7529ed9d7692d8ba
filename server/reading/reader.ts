import { type ChildProcess, spawn } from 'node:child_process';
import { existsSync, mkdirSync, rmSync } from 'node:fs';
import { basename, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { buildSync } from 'esbuild';
import type { Files } from '../files';
import type { Store } from '../store';
import type { Done, Task } from './helper';

const LONGEST = 60_000;
const PAGE_WIDTH = 1100;
const THUMBNAIL_WIDTH = 480;

export type Reader = ReturnType<typeof openReader>;

/** Text and pictures of kept files, each made when it is first asked for, and kept. */
export function openReader(store: Store, files: Files) {
  const helper = startHelper();
  const running = new Map<string, Promise<unknown>>();
  const once = <Answer>(key: string, work: () => Promise<Answer>) => {
    const begun =
      (running.get(key) as Promise<Answer> | undefined) ?? work().finally(() => running.delete(key));
    running.set(key, begun);
    return begun;
  };
  const picturesOf = (path: string) => join(files.folder, '..', 'pictures', basename(path));

  return {
    /** The text of a file, page by page; none when it can't be read. */
    async pagesOf(path: string): Promise<string[]> {
      const kept = store.readings.first({ file: path });
      if (kept) return kept.pages;
      return once(path, async () => {
        const pages = await helper.ask({ read: files.at(path) }).catch(() => []);
        return store.readings.add({ file: path, pages }).pages;
      });
    },

    /** Where the JPEG of a page lies, or a small one of the picture itself. */
    picture(path: string, name: string) {
      const to = join(picturesOf(path), name);
      return once(to, async () => {
        if (existsSync(to)) return to;
        mkdirSync(picturesOf(path), { recursive: true });
        const page = Number.parseInt(name.replace(/^\D+/, ''), 10) || 0;
        const width = page ? PAGE_WIDTH : THUMBNAIL_WIDTH;
        await helper.ask({ draw: files.at(path), page, width, to });
        return to;
      });
    },

    forget(path: string) {
      store.readings.removeWhere({ file: path });
      rmSync(picturesOf(path), { recursive: true, force: true });
    },

    close: helper.end,
  };
}

/** The helper as plain JavaScript: run as TypeScript it would take seconds to load its libraries. */
function helperCode() {
  const { outputFiles } = buildSync({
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
 * A process of its own reads and draws: a file that takes too long, eats the memory or breaks a library ends
 * that process and not the server, which goes on answering meanwhile.
 */
function startHelper() {
  let child: ChildProcess | undefined;
  let settle = (_: Done) => {};
  let last: Promise<unknown> = Promise.resolve();

  function start() {
    const flags = ['--max-old-space-size=1024', '--input-type=module', '--eval', helperCode()];
    const started = spawn(process.execPath, flags, { stdio: ['ignore', 'inherit', 'inherit', 'ipc'] });
    started.on('message', (done: Done) => settle(done));
    for (const end of ['exit', 'error'])
      started.on(end, () => {
        child = undefined;
        settle({ failure: 'the helper ended' });
      });
    return started;
  }
  const run = (task: Task) =>
    new Promise<string[]>((resolve, reject) => {
      child ??= start();
      const timer = setTimeout(() => child?.kill('SIGKILL'), LONGEST).unref();
      settle = (done) => {
        clearTimeout(timer);
        if ('pages' in done) resolve(done.pages);
        else reject(new Error(done.failure));
      };
      child.send?.(task);
    });

  return {
    ask(task: Task) {
      const answer = last.then(() => run(task));
      last = answer.catch(() => {});
      return answer;
    },
    /** Whatever still waits is never answered, so that nothing half done is kept. */
    end() {
      settle = () => {};
      last = new Promise(() => {});
      child?.kill();
    },
  };
}
