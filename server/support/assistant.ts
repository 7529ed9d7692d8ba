import { setTimeout as wait } from 'node:timers/promises';
import type { Wish } from '../chat/learnt/read';
import { withoutOpening } from '../chat/turn';
import { wishOf } from '../chat/wishes';
import { refuse } from '../refusal';
import type { Sent } from '../sent';
import type { HelpArticle } from './records';
import { answering, findAnswer } from './search';

/** Each screen that it speaks on greets in its own words. */
export const assistant = { name: '翎学助手', avatar_url: null, emoji: '🪶' };

const MOST_SAID = 1000;

type Turn = { role?: string; content?: string };
/** What is said around the words of the help article that answers, around the titles of what may, and without either. */
type Manner = Record<'before' | 'after' | 'close' | 'unknown' | 'otherwise', string>;

export const helpManner: Manner = {
  before: '',
  after: '更多内容见帮助文章',
  close: '没有找到完全对得上的答案。也许在这里面：',
  unknown: '帮助文档里没有找到这个问题的答案。',
  otherwise: '可以换个说法再问，或者到「我的 → 联系我们」找客服。',
};
export const feedbackManner: Manner = {
  before: '和这个诉求有关的，现在是这样：\n\n',
  after: '如果它还不能满足你，请补充：在哪个页面、想做到什么、现在卡在哪一步。可以先看帮助文章',
  close: '没有找到正好是这样的功能，和它有关的也许是：',
  unknown: '我没有找到已经覆盖这个诉求的功能，值得提给我们。',
  otherwise: '请再补充几点，方便评估：\n\n- 你在哪个页面遇到它\n- 你希望结果是什么样\n- 现在是怎么绕过去的',
};

const LEADS_ON = /^(那|然后|继续|还有|展开|详细|具体|再|它|这(?![个种]?软件)|为什么[？?]?$|举个例子)/;
const HELLO = '你好，我是翎学助手。想知道翎学怎么用，直接问我就好。';
const WELCOME = '不客气，还有不清楚的随时问我。';
const GO_ON = '好的，想知道翎学怎么用，直接问我就好。';
const TALK: Partial<Record<Wish, string>> = {
  greet: HELLO,
  abilities: HELLO,
  thanks: WELCOME,
  okay: GO_ON,
  bye: GO_ON,
};

/** Answers with the help articles' own words, piece by piece. */
export function converse(articles: HelpArticle[], body: Sent, manner: Manner) {
  const question = body.text('message') || refuse(400, '请输入问题');
  const history = body
    .parts('history', MOST_SAID)
    .map((turn) => ({ role: turn.text('role'), content: turn.text('content') }));
  return speak(answerTo(articles, question, manner, history));
}

const namesOf = (articles: HelpArticle[]) => articles.map(({ title }) => `《${title}》`).join('、');

/** The words of the article that surely answers, else the titles of those that may. */
export function answerTo(
  articles: HelpArticle[],
  question: string,
  manner = helpManner,
  history: Turn[] = [],
) {
  const said = withoutOpening(question.trim());
  // "那手机上呢？" only makes sense together with what was asked before.
  const before = history.findLast(({ role }) => role === 'user')?.content ?? '';
  const asked = LEADS_ON.test(said) ? `${before} ${said}` : said;
  const { article, close } = answering(articles, asked);
  if (article) {
    const others = close.length ? `不是想问这个？看看${namesOf(close)}。` : '';
    return `${manner.before}${findAnswer(article, asked)}\n\n${manner.after}${namesOf([article])}。${others}`;
  }
  const wish = wishOf({ message: said, before: [] });
  if (wish === 'rejects') return `抱歉，没有答到点子上。${manner.otherwise}`;
  const talk = wish && TALK[wish];
  if (talk) return talk;
  if (!close.length) return manner.unknown + manner.otherwise;
  return [manner.close, close.map((one) => `- ${namesOf([one])}`).join('\n'), manner.otherwise].join('\n\n');
}

async function* speak(answer: string) {
  yield { type: 'start', agent: assistant };
  for (const content of answer.match(/[\s\S]{1,12}/gu) ?? []) {
    await wait(40);
    yield { type: 'content', content };
  }
  yield { type: 'done', full_answer: answer };
}
