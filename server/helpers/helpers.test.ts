// @vitest-environment node
import type { ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { crc32, deflateSync } from 'node:zlib';
import { afterAll, expect, test, vi } from 'vitest';
import { openHelpers, TooMuch } from './helpers';

const { children } = vi.hoisted(() => ({ children: [] as ChildProcess[] }));
vi.mock('node:child_process', async (original) => {
  const real = await original<{ spawn: typeof spawn }>();
  const noting = (...how: Parameters<typeof spawn>) => {
    const child = real.spawn(...how);
    children.push(child);
    return child;
  };
  return { ...real, spawn: noting };
});

const folder = mkdtempSync(join(tmpdir(), 'quorvel-'));
const helpers = openHelpers(folder);
/** Each helper takes a second to start, and some are ended here. */
const PATIENCE = 120_000;

afterAll(() => {
  helpers.close();
  rmSync(folder, { recursive: true });
});

const BOOK = Array.from({ length: 20_000 }, (_, place) => `第${place}种细胞膜主要由脂质和蛋白质组成。`).join(
  '\n',
);

test(
  'a job whose helper is killed is done by another one, and nothing is left of the first',
  async () => {
    const summary = helpers.ask(1, 'makeSummary', '细胞', [BOOK], 1);
    await vi.waitFor(() => expect(children).toHaveLength(1), PATIENCE);
    const [unpacked = ''] = readdirSync(folder);
    writeFileSync(join(folder, unpacked, 'collection'), BOOK);
    children[0]?.kill('SIGKILL');
    expect(await summary).toContain('细胞膜');
    expect(children).toHaveLength(2);
    expect(readdirSync(folder)).not.toContain(unpacked);
  },
  PATIENCE,
);

test(
  'however much one person asks for, the next one is served',
  async () => {
    const done: string[] = [];
    const summaries = [1, 2, 3].map(() =>
      helpers.ask(1, 'makeSummary', '细胞', [BOOK], 1).then(() => done.push('summary')),
    );
    const template = helpers.ask(2, 'importTemplate', 'csv').then(() => done.push('template'));
    await Promise.all([...summaries, template]);
    expect(done.at(-1)).toBe('summary');
  },
  PATIENCE,
);

/** A black square of 40,000 × 40,000 points takes 200 KB to send, and 1.6 GB to draw. */
function hugePicture() {
  const side = 40_000;
  const chunk = (name: string, data: Buffer) => {
    const named = Buffer.concat([Buffer.from(name), data]);
    const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)];
    length.writeUInt32BE(data.length);
    sum.writeUInt32BE(crc32(named));
    return Buffer.concat([length, named, sum]);
  };
  const head = Buffer.alloc(13);
  head.writeUInt32BE(side, 0);
  head.writeUInt32BE(side, 4);
  head[8] = 1;
  const rows = deflateSync(Buffer.alloc(side * (side / 8 + 1)));
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', head),
    chunk('IDAT', rows),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

test(
  'a job that takes too much memory ends, and nothing else does',
  async () => {
    const file = join(folder, 'huge.png');
    writeFileSync(file, hugePicture());
    const drawn = helpers.ask(1, 'drawFile', file, 0, 480, join(folder, 'small.jpg'));
    const other = helpers.ask(2, 'importTemplate', 'csv');
    await expect(drawn).rejects.toThrow(TooMuch);
    expect((await other).bytes.length).toBeGreaterThan(100);
  },
  PATIENCE,
);
