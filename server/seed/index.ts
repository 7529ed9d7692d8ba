import type { Context } from '../context';
import { seedPeople } from './people';

export type Ground = Pick<Context, 'store' | 'files'>;

/** What a new server begins with, area by area; a later one may build on those before it. */
const seeds: Record<string, (ground: Ground) => void | Promise<void>> = {
  people: seedPeople,
};

/** Each area is planted once: one that is new here also comes to a folder that has long been in use. */
export async function plantSeeds(ground: Ground) {
  const { planted } = ground.store;
  for (const [area, plant] of Object.entries(seeds)) {
    if (planted.first({ area })) continue;
    await plant(ground);
    planted.add({ area });
  }
}
