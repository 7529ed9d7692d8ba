import type { QaExplainRequest } from '@/lib/api/generation';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { stripHtml } from '@/lib/practice/question-text';
import { normalizeAnswer, splitLabels } from '@/lib/practice/questions';
import { inquiry } from '../inquiry';
import { refuse } from '../refusal';
import { type Known, sentencesOn } from './known';

type Question = Pick<
  NonNullable<QaExplainRequest['question_bank_context']>,
  'question' | 'options' | 'answer' | 'explanation'
>;
type Option = Question['options'][number];

/** Explains a question in Markdown as the app draws it, with nothing but what was sent of it and what is known. */
export function makeExplanation(
  { question_bank_context, context_text = '', user_question = '', image_urls = [] }: QaExplainRequest,
  known: Known[] = [],
) {
  const question = question_bank_context ?? pasted(context_text);
  const text = context_text.trim();
  if (!question && !text) refuse(400, '图片里的文字还读不出来，请把题目文字也粘贴进来');
  return [
    ...(question ? solved(question) : ['## 原题', text, ...foundOn(text, known)]),
    ...(user_question.trim()
      ? ['## 你的提问', `“${user_question.trim()}”`, answerTo(user_question, question, text, known)]
      : []),
    ...(image_urls.length
      ? ['## 配图', `题目附有 ${image_urls.length} 张图：先在图上标出已知条件，再对照答案和解析逐步核对。`]
      : []),
  ].join('\n\n');
}

const ANSWER = /^[ \t【[]*(?:正确|参考|标准)?答案[】\]]?[ \t]*[:：是为]?[ \t]*(\S.*)$/m;
const EXPLANATION = /^[ \t【[]*(?:答案)?(?:解析|详解|分析)[】\]]?[ \t]*[:：]?[ \t]*(\S[\s\S]*)$/m;
const OPTION = /(?:^|\s)([A-H])[ \t]*[.．、:：)）][ \t]*(\S.*?)(?=\s+[B-H][ \t]*[.．、:：)）]|$)/gm;

/** A question that was pasted together with its answer. */
function pasted(text: string): Question | undefined {
  const answer = ANSWER.exec(text);
  if (!answer) return;
  const stem = text.slice(0, answer.index);
  const options = [...stem.matchAll(OPTION)];
  return {
    question: stem.slice(0, options[0]?.index).trim(),
    options: options.map(([, label = '', text = '']) => ({ label, text, image_url: null })),
    answer: answer[1] ?? '',
    explanation: EXPLANATION.exec(text)?.[1]?.trim() ?? '',
  };
}

const MOST_FOUND = 4;
const cited = ({ sentence, title }: ReturnType<typeof sentencesOn>[number]) => `${sentence}（《${title}》）`;
/** What the learner's own texts say of a question. */
function foundOn(asked: string, known: Known[]) {
  const lines = sentencesOn(asked, known).map((found) => `- ${cited(found)}`);
  return lines.length
    ? ['## 你的资料里这样说', lines.slice(0, MOST_FOUND).join('\n')]
    : [
        '## 怎样入手',
        '你的资料里没有找到相关内容。先列出题目给出的条件，再想每个条件能推出什么，最后对照问题作答。',
      ];
}

const written = ({ label, text }: Option) => `${label}. ${text ?? ''}`;
function rightIn({ answer, options }: Question) {
  const labels = splitLabels(answer);
  const right = options.filter(({ label }) => labels.has(normalizeAnswer(label)));
  return { right, text: right.map(written).join('；') || stripHtmlForPreview(answer) };
}

function solved(question: Question) {
  const { options } = question;
  const { right, text } = rightIn(question);
  const told = stripHtml(question.explanation);
  const mistakes = options.flatMap((option) => {
    const why = right.includes(option) ? undefined : toldOf(option, told);
    return why ? `- **${written(option)}**：${why}` : [];
  });
  return [
    '## 原题',
    stripHtml(question.question),
    ...(options.length ? [options.map((option) => `- ${written(option)}`).join('\n')] : []),
    '## 正确答案',
    `**${text}**`,
    told || '这道题还没有解析，先记住答案，再回到题干里找依据。',
    ...(mistakes.length ? ['## 其他选项错在哪里', mistakes.join('\n')] : []),
  ];
}

const sentencesIn = (text: string) =>
  text.split(/(?<=[。！？])|\n/).flatMap((sentence) => sentence.trim() || []);

/** What an explanation tells of one option: from its letter on to the next, else the sentence that names its words. */
function toldOf({ label, text }: Option, told: string) {
  const parts = told
    .split(/(?<![、和与及])(?=(?:选项 ?)?[A-H] ?项)/)
    .slice(told.search(/[A-H] ?项/) === 0 ? 0 : 1);
  const part = parts.find((part) => new RegExp(`^[^，。；：]*${label} ?项`).test(part));
  if (part) return part.trim().replace(/[，；、]$/, '。');
  const words = text?.trim();
  return words ? sentencesIn(told).find((sentence) => sentence.includes(words)) : undefined;
}

/** What speaks of less of a question doesn't answer it. */
const LEAST = 0.5;

/** Whole sentences that answer what the learner doesn't understand; where there are none, the right answer and why. */
function answerTo(asked: string, question: Question | undefined, text: string, known: Known[]) {
  const told = question ? stripHtml(question.explanation) : text;
  const { shareIn } = inquiry(asked);
  const option = question?.options.find(({ text }) => text && shareIn([[text, 1]]) >= LEAST);
  const why = option && toldOf(option, told);
  if (why) return why;
  const [best] = sentencesIn(told)
    .map((sentence) => ({ sentence, share: shareIn([[sentence, 1]]) }))
    .sort((one, other) => other.share - one.share);
  if (best && best.share >= LEAST) return best.sentence;
  const [found] = sentencesOn(asked, known);
  if (found) return cited(found);
  if (question) return [`正确答案是 **${rightIn(question).text}**。`, told].filter(Boolean).join('\n\n');
  return '题目和你的资料里都没有直接说到这一点。把答案或解析一起粘贴进来，就能对照着讲。';
}
