import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { newUser } from '../server/accounts';
import { startServer } from '../server/server';
import type { User } from '../server/store';
import { signIn } from './sign-in';

const ROUNDS = 25;
const OTHERS = 10_000;
const DAY = 24 * 3600_000;
const TWO_YEARS = 730;
const PAGES = { start: 1, end: 2 };
const TEXT = '不动产物权的设立、变更、转让和消灭，经依法登记发生效力；未经登记，不发生效力。'.repeat(5);

/** How much there is of each thing; the questions lie in the banks, the cards in the decks, and so on. */
const SMALL = {
  folders: 50,
  contents: 50,
  courses: 50,
  lessons: 50,
  banks: 50,
  questions: 50,
  answers: 50,
  decks: 50,
  cards: 50,
  rounds: 50,
  channels: 50,
  entries: 50,
};
const YEARS: typeof SMALL = {
  folders: 200,
  contents: 5000,
  courses: 100,
  lessons: 3000,
  banks: 30,
  questions: 20_000,
  answers: 40_000,
  decks: 300,
  cards: 15_000,
  rounds: 10_000,
  channels: 50,
  entries: 5000,
};

const data = mkdtempSync(join(tmpdir(), 'quorvel-'));
const server = await startServer({ port: 0, data, smsCode: '123456', seeded: true });
const { store, contents, courses, banks, flashcards } = server;

const middle = (costs: number[]) => costs.sort((a, b) => a - b)[costs.length >> 1] ?? 0;
const times = <Made>(count: number, make: (place: number) => Made) =>
  Array.from({ length: count }, (_, place) => make(place));
/** When the first, the second, … of so many things came, over two years. */
const dateOf = (place: number, count: number) =>
  new Date(Date.now() - (TWO_YEARS * DAY * (count - place)) / count).toISOString();

const lessonsOf = (count: number) => [
  {
    title: '第一章',
    lessons: times(count, (place) => ({ title: `第 ${place} 课`, pages: PAGES, text: TEXT })),
  },
];

/** Documents in folders, courses, and channels that bring the documents. */
function fillLibrary(user: User, size: typeof SMALL) {
  const user_id = user.id;
  const folders = times(size.folders, (place) =>
    store.folders.add({ user_id, title: `资料 ${place}`, created_at: dateOf(place, size.folders) }),
  );
  const documents = times(size.contents, (place) => {
    const document = { title: `讲义 ${place}`, content_format: 'markdown', text: TEXT };
    const folder_id = place % 20 ? (folders[place % folders.length]?.id ?? null) : null;
    return contents.add({ user_id, folder_id }, { ...document, created_at: dateOf(place, size.contents) });
  });
  for (let place = 0; place < size.courses; place++)
    courses.add(user, { title: `课程 ${place}` }, lessonsOf(size.lessons / size.courses));
  const entry_count = size.entries / size.channels;
  for (let place = 0; place < size.channels; place++) {
    const last_episode_at = dateOf(place, size.channels);
    const { id: channel_id } = store.channels.add({ user_id, title: `频道 ${place}`, last_episode_at });
    const episode = store.episodes.add({ channel_id, title: '第一期', status: 'published', entry_count });
    for (const { id: content_id, title } of documents.slice(0, entry_count))
      store.entries.add({ episode_id: episode.id, title, content_id });
  }
}

/** Banks that were practised, with every fourth answer wrong. Answers the first, which holds a quarter of all. */
function fillBanks({ id: user_id }: User, size: typeof SMALL) {
  const most = Math.ceil(size.questions / 4);
  const own = times(size.banks, (place) => {
    const count = place ? Math.ceil((size.questions - most) / size.banks) : most;
    const questions = times(count, (number) => ({
      question_type: 'single_choice',
      difficulty: 'easy',
      question: `<p>案例 ${1000 + number}：${TEXT}</p>`,
      answer: 'A',
      explanation: TEXT,
    }));
    return banks.add({ user_id, title: `题库 ${place}` }, questions);
  });
  const total_count = Math.ceil(size.answers / size.banks);
  for (const [place, { id: bank_id }] of own.entries()) {
    const round = { practice_mode: 'chapter', total_count, duration_seconds: 60 };
    const updated_at = dateOf(place, size.banks);
    const { id: round_id } = store.rounds.add({ ...round, user_id, bank_id, updated_at });
    const items = store.bankItems.where({ bank_id });
    for (const [place, { id: item_id }] of items.entries())
      store.lastVerdicts.add({ user_id, bank_id, group_id: null, item_id, is_correct: place % 4 > 0 });
    for (let place = 0; place < total_count; place++) {
      const answer = { question_index: place, selected_answer: 'A', is_correct: true, time_spent_ms: 5000 };
      store.answers.add({ ...answer, round_id, item_id: items[place % items.length]?.id ?? 0 });
    }
  }
  return own[0]?.id;
}

/** Decks, of which every fourth card isn't known, and the rounds in which they were studied. */
function fillDecks({ id: user_id }: User, size: typeof SMALL) {
  const decks = times(size.decks, (place) => {
    const title = `闪卡 ${place}`;
    const deck = contents.add({ user_id, folder_id: null }, { title, content_format: 'flashcard' });
    const cards = times(size.cards / size.decks, (number) => ({ front: `第 ${number} 张`, back: TEXT }));
    flashcards.fill(deck, [{ title: null, cards }]);
    const at = dateOf(place, size.decks);
    for (const { id: flashcard_id } of store.flashcards.where({ content_id: deck.id })) {
      const last_result = flashcard_id % 4 ? 'known' : 'unknown';
      const state = { last_result, streak: 1, unknown_at: at, reviewed_at: at, next_review_at: at } as const;
      store.cardStates.add({ ...state, user_id, content_id: deck.id, flashcard_id });
    }
    return deck;
  });
  for (let place = 0; place < size.rounds; place++)
    store.studySessions.add({
      user_id,
      content_id: decks[place % decks.length]?.id ?? null,
      course_id: null,
      session_type: 'flashcard',
      session_source: 'review',
      total_count: 9,
      correct_count: 9,
      wrong_count: 0,
      skip_count: 0,
      score: 100,
      duration_seconds: 300,
      is_completed: true,
      started_at: dateOf(place, size.rounds),
      completed_at: dateOf(place, size.rounds),
    });
}

function fill(user: User, size: typeof SMALL) {
  fillLibrary(user, size);
  fillDecks(user, size);
  return { bank: fillBanks(user, size), course: courses.add(user, { title: '全书' }, lessonsOf(500)).id };
}

const today = new Date().toISOString().slice(0, 10);
const monthAgo = new Date(Date.now() - 30 * DAY).toISOString().slice(0, 10);
const CALLS: Record<string, (made: ReturnType<typeof fill>) => string> = {
  home: () => 'GET /learning/home/feed?limit=200',
  'own banks': () => 'GET /question-banks',
  'a search in a bank': ({ bank }) =>
    `GET /question-banks/${bank}/items?keyword=${encodeURIComponent('案例 1009')}`,
  不懂闪卡: () => 'GET /study/unknown-flashcards',
  'the study overview': () => `GET /study/overview?since=${monthAgo}&today=${today}&ahead=480`,
  'deleting a course of 500 lessons': ({ course }) => `DELETE /learning/courses/${course}`,
};

/** Milliseconds of processor time; others may be busy on the same machine. */
async function costOf(call: string, token: string) {
  const [method, path] = call.split(' ');
  const before = process.cpuUsage();
  const answer = await fetch(`${server.url}/api/v1${path}`, {
    method,
    headers: { authorization: `Bearer ${token}` },
  });
  await answer.arrayBuffer();
  const { user, system } = process.cpuUsage(before);
  if (!answer.ok) throw new Error(`${call} was answered ${answer.status}`);
  return (user + system) / 1000;
}

store.together(() => {
  for (let number = 0; number < OTHERS; number++) newUser(store, `138${String(number).padStart(8, '0')}`);
});
const accounts = [];
for (const [phone, size] of [
  ['13900000050', SMALL],
  ['13900005000', YEARS],
] as const) {
  const { user, kept } = await signIn(server.url, phone);
  accounts.push({ token: kept['secure.access_token'], made: store.together(() => fill(user, size)) });
}
for (const [name, callOf] of Object.entries(CALLS)) {
  const costs = accounts.map((): number[] => []);
  // What is deleted is gone.
  for (let round = 0; round < (name.startsWith('deleting') ? 1 : ROUNDS); round++)
    for (const [place, { token, made }] of accounts.entries())
      costs[place]?.push(await costOf(callOf(made), token));
  const [small = 0, years = 0] = costs.map(middle);
  console.log(
    `${name}: ${small.toFixed(1)} ms for a beginner, ${years.toFixed(1)} ms after two years (ratio: ${(years / small).toFixed(1)})`,
  );
}
await server.close();
rmSync(data, { recursive: true });
