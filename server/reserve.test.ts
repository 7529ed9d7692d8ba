// @vitest-environment node
import { existsSync, mkdtempSync, readdirSync, rmSync } from 'node:fs';
import type { FileHandle } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import { openFiles } from './files';
import { openReserve } from './reserve';

const full = () => Object.assign(new Error('no space left'), { code: 'ENOSPC' });
vi.mock('node:fs/promises', async (original) => {
  const real = await original<{ open: (...how: unknown[]) => Promise<FileHandle> }>();
  const open = async (...how: unknown[]) =>
    Object.assign(await real.open(...how), { appendFile: () => Promise.reject(full()) });
  return { ...real, open };
});

const data = mkdtempSync(join(tmpdir(), 'quorvel-'));
afterAll(() => rmSync(data, { recursive: true }));

test('on a full disk there is still room to write down what is deleted', async () => {
  const withReserve = openReserve(data);
  const reserve = join(data, 'reserve');
  const remove = async () => {
    if (existsSync(reserve)) throw full();
    return 'removed';
  };
  for (const time of ['once', 'again']) expect(await withReserve(remove), time).toBe('removed');
});

test('a file for which there is no room is heard out, and leaves nothing behind', async () => {
  let heard = 0;
  async function* sent() {
    for (; heard < 5; heard++) yield Buffer.from('…');
  }
  await expect(openFiles(data).receive(sent(), 100)).rejects.toThrow('no space left');
  expect([heard, readdirSync(join(data, 'arrivals'))]).toEqual([5, []]);
});
