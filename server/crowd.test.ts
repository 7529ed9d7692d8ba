// @vitest-environment node
import { afterAll, expect, test } from 'vitest';
import { FLOODS, flood, plainCalls, serverApart } from './crowd';

// What is held on to after an answer soon fills so little.
const server = await serverApart(200);
afterAll(server.close);
const [sender, other] = [await server.signIn('13700000001'), await server.signIn('13900000001')];

test.each(Object.entries(FLOODS))(
  '%s is refused or served by every call, and holds nobody up',
  async (_, sent) => {
    const flooding = flood(server, sender, sent);
    const times = await plainCalls(server, other, flooding);
    expect([...(await flooding)].filter(([, status]) => status >= 500)).toEqual([]);
    // A busy machine takes its time too; whatever reads a long list to its end takes many seconds.
    expect(times.at(-1)).toBeLessThan(3000);
  },
);
