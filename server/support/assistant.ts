import { setTimeout as wait } from 'node:timers/promises';
import { refuse } from '../refusal';
import type { Sent } from '../sent';
import type { HelpArticle } from './records';
import { answering, findAnswer } from './search';

/** Each screen that it speaks on greets in its own words. */
export const assistant = { name: '翎学助手', avatar_url: null, emoji: '🪶' };

const MOST_SAID = 1000;

type Turn = { role?: string; content?: string };
/** What an answer says around the words of the help article that it comes from, and where there is none. */
type Manner = { before: string; after: string; close: string; unknown: string };

export const helpManner: Manner = {
  before: '',
  after: '更多内容见帮助文章',
  close: '没有完全对得上的答案，这几篇帮助文章也许有用：',
  unknown:
    '这个问题在帮助文档里还没有答案。你可以换个说法再问一次，或者到「我的 → 问题反馈」告诉我们，我们会尽快回复。',
};
export const feedbackManner: Manner = {
  before: '和这个诉求有关的，现在是这样：\n\n',
  after: '如果它还不能满足你，请补充：在哪个页面、想做到什么、现在卡在哪一步。可以先看帮助文章',
  close: '这些现有功能和你的诉求有关，可以先看看帮助文章：',
  unknown:
    '我没有找到已经覆盖这个诉求的功能，值得提给我们。请再补充几点，方便评估：\n\n- 你在哪个页面遇到它\n- 你希望结果是什么样\n- 现在是怎么绕过去的',
};

const LEADS_ON = /^(那|然后|继续|还有|展开|详细|具体|再|它|这|为什么[？?]?$|举个例子)/;
const GREETS = /^(你好|您好|hi|hello|在吗|嗨|你是谁|你叫什么(名字)?)[\s。！!？?~]*$/i;
const THANKS = /^(谢谢|多谢|感谢|好的?|嗯+|知道了|明白了?)[你您啦了]?[\s。！!~]*$/;

/** Answers with the help articles' own words, piece by piece. */
export function converse(articles: HelpArticle[], body: Sent, manner: Manner) {
  const question = body.text('message') || refuse(400, '请输入问题');
  const history = body
    .parts('history', MOST_SAID)
    .map((turn) => ({ role: turn.text('role'), content: turn.text('content') }));
  return speak(answerTo(articles, question, history, manner));
}

function answerTo(articles: HelpArticle[], question: string, history: Turn[], manner: Manner) {
  if (GREETS.test(question.trim())) return '你好，我是翎学助手。想知道翎学怎么用，直接问我就好。';
  if (THANKS.test(question.trim())) return '不客气，还有不清楚的随时问我。';
  // "那手机上呢？" only makes sense together with what was asked before.
  const before = history.findLast(({ role }) => role === 'user')?.content ?? '';
  const asked = LEADS_ON.test(question.trim()) ? `${before} ${question}` : question;
  const { article, close } = answering(articles, asked);
  if (article)
    return `${manner.before}${findAnswer(article, asked)}\n\n${manner.after}《${article.title}》。`;
  if (!close.length) return manner.unknown;
  return [manner.close, close.map(({ title }) => `- 《${title}》`).join('\n')].join('\n\n');
}

async function* speak(answer: string) {
  yield { type: 'start', agent: assistant };
  for (const content of answer.match(/[\s\S]{1,12}/gu) ?? []) {
    await wait(40);
    yield { type: 'content', content };
  }
  yield { type: 'done', full_answer: answer };
}
