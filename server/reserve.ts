import { randomBytes } from 'node:crypto';
import { rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { ifPossible, isFull } from './patience';

const SIZE = 4 * 1024 ** 2;

export type Reserve = ReturnType<typeof openReserve>;

/** Room on the disk that is given up once it is full: deleting something has to be written down, too. */
export function openReserve(data: string) {
  const file = join(data, 'reserve');
  // Zeros would take no room on some disks.
  const fill = () => ifPossible(() => writeFileSync(file, randomBytes(SIZE)));
  fill();
  return async function withReserve<Result>(work: () => Promise<Result>) {
    try {
      return await work();
    } catch (error) {
      if (!isFull(error)) throw error;
    }
    rmSync(file, { force: true });
    return work().finally(fill);
  };
}
