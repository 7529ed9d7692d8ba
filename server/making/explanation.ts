import type { QaExplainRequest } from '@/lib/api/generation';
import { stripHtml, stripHtmlForPreview } from '@/lib/practice/preview-text';
import { normalizeAnswer, splitLabels } from '@/lib/practice/questions';
import { inCommon, type Known, pairsIn, sentencesOn } from './known';

/** Explains a question in Markdown as the app draws it, with nothing but what was sent of it and what is known. */
export function makeExplanation(
  {
    question_bank_context: question,
    context_text = '',
    user_question = '',
    image_urls = [],
  }: QaExplainRequest,
  known: Known[] = [],
) {
  const told = question ? stripHtml(question.explanation) : context_text.trim();
  return [
    ...(question ? solved(question, told) : told ? ['## 原题', told, ...foundOn(told, known)] : []),
    ...(user_question.trim()
      ? [
          '## 你的提问',
          `“${user_question.trim()}”`,
          sentenceOn(user_question, told) ?? '题目没有直接说到这一点，可以从它给出的条件一步步往前推。',
        ]
      : []),
    ...(image_urls.length
      ? [
          '## 配图',
          question || told
            ? `题目附有 ${image_urls.length} 张图：先在图上标出已知条件，再对照答案和解析逐步核对。`
            : '图片里的文字还读不出来。把题干或原有解析也粘贴进来，就能得到针对这道题的讲解。',
        ]
      : []),
  ].join('\n\n');
}

const MOST_FOUND = 4;
/** What the learner's own texts say of a question. */
function foundOn(asked: string, known: Known[]) {
  const lines = sentencesOn(asked, known).map(({ sentence, title }) => `- ${sentence}（《${title}》）`);
  return lines.length
    ? ['## 你的资料里这样说', lines.slice(0, MOST_FOUND).join('\n')]
    : [
        '## 怎样入手',
        '你的资料里没有找到相关内容。先列出题目给出的条件，再想每个条件能推出什么，最后对照问题作答。',
      ];
}

type BankQuestion = NonNullable<QaExplainRequest['question_bank_context']>;

function solved({ question, answer, options }: BankQuestion, told: string) {
  const labels = splitLabels(answer);
  const isRight = ({ label }: BankQuestion['options'][number]) => labels.has(normalizeAnswer(label));
  const written = ({ label, text }: BankQuestion['options'][number]) => `${label}. ${text ?? ''}`;
  const right = options.filter(isRight).map(written).join('；') || stripHtmlForPreview(answer);
  const mistakes = options.flatMap((option) => {
    const why = isRight(option) ? undefined : mistakeIn(option, right, told);
    return why ? `- **${written(option)}**：${why}` : [];
  });
  return [
    '## 原题',
    stripHtml(question),
    ...(options.length ? [options.map((option) => `- ${written(option)}`).join('\n')] : []),
    '## 正确答案',
    `**${right}**`,
    told || '这道题还没有解析，先记住答案，再回到题干里找依据。',
    ...(mistakes.length ? ['## 其他选项错在哪里', mistakes.join('\n')] : []),
  ];
}

/** What is told of a wrong option: by its letter, or by its words rather than those of the right one. */
function mistakeIn({ label, text }: BankQuestion['options'][number], right: string, told: string) {
  const byLetter = told
    .split(/[，。；\n]/)
    .find((part) => part.trim().replace(' ', '').startsWith(`${label}项`));
  if (byLetter) return `${byLetter.trim()}。`;
  const sentence = sentenceOn(text, told);
  return sentence && inCommon(sentence, pairsIn(text)) > inCommon(sentence, pairsIn(right))
    ? sentence
    : undefined;
}

/** The sentence of a text that has most in common with what is asked about. */
function sentenceOn(asked: string | null | undefined, text: string) {
  const pairs = pairsIn(asked);
  const [best] = text
    .split(/(?<=[。！？；\n])/)
    .map((sentence) => ({ sentence: sentence.trim(), shared: inCommon(sentence, pairs) }))
    .filter(({ shared }) => shared > 0)
    .sort((one, other) => other.shared - one.shared);
  return best?.sentence;
}
