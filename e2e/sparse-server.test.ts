import { beSignedIn, expect, signUp, guestTest as test } from './test';

/** Somebody who has been learning for two weeks, so that every screen has something to show. */
const LEARNER = '13700000001';
const SCREENS = `
/preview /explore /explore?tab=apps /ai-create /study-data-tab /my
/files /folder/{folder} /task-history /study-sessions /my/notifications /my/changelog
/calendar /exam-calendar /study-plan-board /study-plan-board/1 /plan-market /plan-market/1
/channels /channel/1 /channel/2/episode/4 /groups_tab /topics_tab /companion-feed /agent-list
/course-center /course/{course} /course/node/{lesson} /bank-center /question-bank/5
/question-bank/chapters?id=5 /question-bank/knowledge-distribution?id=5 /question-bank/practice?id=5
/question-bank/wrong?id=5 /question-bank/favorites?id=5 /question-bank/notes?id=5 /question-bank/papers
/anki?contentId={flashcard} /anki/flashcard?contentId={flashcard} /study_detail/cloze?contentId={cloze}
/tools/word-memo /tools/random-recite /tools/qa-assistant /my/help/docs /my/platform-request/1
/user/2 /explore/market-search?q=法 /tools/resource-finder /folder/shared/{shared} /subscription-detail?id=1 /subscription-detail?data={"title":"文章","summary":"摘要"}
`;
const PAGES = 3;
test.describe.configure({ timeout: 120_000 });

/** Ids, texts and what stands in a list are there whatever the server saves; many a thing has no description. */
const isKept = (name: string, value: unknown) =>
  /^\d*$|^id$|_id$/.test(name) || (typeof value === 'string' && value !== '' && name !== 'description');
const isList = (value: unknown) => Array.isArray(value) && value.length > 0;
const isRecord = (value: unknown) => value !== null && typeof value === 'object' && !Array.isArray(value);

/** What becomes of a field that may be missing. */
const SERVERS: Record<string, (value: unknown) => unknown> = {
  'leaves out counts, marks and empty lists': (value) =>
    isList(value) || isRecord(value) ? value : undefined,
  'sends null in place of them': (value) => (isList(value) || isRecord(value) ? value : null),
  'leaves out every list': (value) => (isRecord(value) ? value : undefined),
};

for (const [server, sent] of Object.entries(SERVERS))
  test(`no page turns white with a server that ${server}`, async ({ context, request }) => {
    let account = await signUp(request, LEARNER);
    // They sign in for each of these tests at the same time, and a code serves once.
    while (!account.access_token) account = await signUp(request, LEARNER);
    const firstOf = async (list: string) => (await account.ask<{ id: number }[]>(`GET ${list}`))[0]?.id;
    const ids: Record<string, number | string | undefined> = {
      folder: await firstOf('/study/folders'),
      course: await firstOf('/learning/courses'),
      flashcard: await firstOf('/study/contents?content_format=flashcard'),
      cloze: await firstOf('/study/contents?content_format=cloze'),
    };
    const nodes = await account.ask<{ id: number; node_type: string }[]>(
      `GET /learning/courses/${ids.course}/nodes`,
    );
    ids.lesson = nodes.find(({ node_type }) => node_type === 'lesson')?.id;
    const { ask } = await signUp(request);
    const shared = await ask<{ id: number }>('POST /study/folders', { title: '共享' });
    await ask('POST /study/folders', { title: '里层', parent_id: shared.id });
    const visibility = `POST /study/folders/${shared.id}/discover-visibility`;
    ids.shared = (await ask<{ share_token: string }>(visibility, { is_public: true })).share_token;
    expect(Object.values(ids)).not.toContain(undefined);

    await context.route('**/api/v1/**', async (route) => {
      const response = await route.fetch();
      if (!response.headers()['content-type']?.includes('json')) return route.fulfill({ response });
      const body = JSON.stringify(await response.json(), (name, value) =>
        isKept(name, value) ? value : sent(value),
      );
      return route.fulfill({ response, body });
    });

    // Without lists, there are no questions either.
    const isEmpty = sent([0]) === undefined;
    const odd = isEmpty
      ? /.*(页面出错了|undefined|null|NaN).*/
      : /.*(页面出错了|undefined|null|NaN|暂无可练习题目).*/;
    const screens = SCREENS.trim().split(/\s+/);
    const faults: string[] = [];
    async function openNext() {
      const page = await context.newPage();
      await beSignedIn(page, account);
      let screen = '';
      page.on('pageerror', ({ message }) => faults.push(`${screen}: ${message}`));
      while (screens.length) {
        screen = (screens.shift() ?? '').replace(/\{(\w+)\}/, (_, kind) => String(ids[kind]));
        await page.goto(screen);
        await page.waitForLoadState('networkidle');
        const body = page.locator('body');
        await expect(body)
          .toHaveText(/\S/)
          .catch(() => faults.push(`${screen} is white`));
        const found = (await body.innerText()).match(odd);
        if (found) faults.push(`${screen}: ${found[0]}`);
      }
    }
    await Promise.all(Array.from({ length: PAGES }, openNext));
    // The app goes on asking while the test ends.
    await context.unrouteAll({ behavior: 'ignoreErrors' });
    expect(faults).toEqual([]);
  });
