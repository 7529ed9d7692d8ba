import { FLOODS, flood, plainCalls, serverApart } from '../server/crowd';

const LEARNERS = 50;
const SECONDS = 10;

const server = await serverApart(1500);
const tokens: string[] = [];
for (let number = 0; number < LEARNERS; number++)
  tokens.push(await server.signIn(`139${String(number).padStart(8, '0')}`));

/** What a learner's screens ask for, over and over. */
const ASKED = ['/learning/home/feed', '/study/folders', '/study/contents', '/question-banks', '/users/me'];
const end = performance.now() + SECONDS * 1000;
let answers = 0;
await Promise.all(
  tokens.map(async (token) => {
    while (performance.now() < end)
      for (const path of ASKED) {
        const { status } = await server.ask({ method: 'GET', path, token });
        if (status !== 200) throw new Error(`${path} was answered ${status}`);
        answers++;
      }
  }),
);
console.log(`${LEARNERS} learners get ${Math.round(answers / SECONDS)} answers a second`);

const [sender = '', other = ''] = tokens;
for (const [name, sent] of Object.entries(FLOODS)) {
  const times = await plainCalls(server, other, flood(server, sender, sent));
  const slow = times[Math.floor(times.length * 0.99)] ?? 0;
  console.log(`while every call is sent ${name}, 99 of 100 plain calls take up to ${slow.toFixed(1)} ms`);
}
await server.close();
