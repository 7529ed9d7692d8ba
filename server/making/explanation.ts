import type { QaExplainRequest } from '@/lib/api/generation';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { normalizeAnswer, splitLabels } from '@/lib/practice/questions';
import { webAddress } from '@/lib/web-address';

/** Explains a question in Markdown, with nothing but what was sent of it. */
export function makeExplanation({
  question_bank_context: question,
  context_text = '',
  user_question = '',
  image_urls = [],
}: QaExplainRequest) {
  const pictures = image_urls.flatMap((address) => webAddress(address) ?? []);
  const told = question ? stripHtmlForPreview(question.explanation) : context_text.trim();
  return [
    ...(question ? solved(question, told) : context_text.trim() ? ['## 原题', told] : []),
    ...(user_question.trim()
      ? [
          '## 你的提问',
          `> ${user_question.trim()}`,
          sentenceOn(user_question, told) ?? '题目没有直接说到这一点，可以从它给出的条件一步步往前推。',
        ]
      : []),
    ...(pictures.length
      ? [
          '## 配图',
          `题目附有 ${pictures.length} 张图，先在图上标出已知条件，再对照下面的解答。`,
          ...pictures.map((address, place) => `![配图 ${place + 1}](${address})`),
        ]
      : []),
  ].join('\n\n');
}

type BankQuestion = NonNullable<QaExplainRequest['question_bank_context']>;

function solved({ question, answer, options }: BankQuestion, told: string) {
  const labels = splitLabels(answer);
  const isRight = ({ label }: BankQuestion['options'][number]) => labels.has(normalizeAnswer(label));
  const written = ({ label, text }: BankQuestion['options'][number]) => `${label}. ${text ?? ''}`;
  const right = options.filter(isRight).map(written).join('；') || stripHtmlForPreview(answer);
  const others = options.filter((option) => !isRight(option));
  return [
    '## 原题',
    stripHtmlForPreview(question),
    ...(options.length ? [options.map((option) => `- ${written(option)}`).join('\n')] : []),
    '## 正确答案',
    `**${right}**`,
    told || '这道题还没有解析，先记住答案，再回到题干里找依据。',
    ...(others.length
      ? [
          '## 其他选项错在哪里',
          others
            .map(
              (option) =>
                `- **${written(option)}**：${sentenceOn(option.text, told) ?? `与“${right}”不符。`}`,
            )
            .join('\n'),
        ]
      : []),
  ];
}

/** The sentence of a text that has most in common with what is asked about. */
function sentenceOn(asked: string | null | undefined, text: string) {
  const pairsOf = (words: string) => {
    const letters = [...words];
    return new Set(letters.slice(1).map((letter, place) => letters[place] + letter));
  };
  const pairs = pairsOf(asked ?? '');
  const common = (sentence: string) => [...pairsOf(sentence)].filter((pair) => pairs.has(pair)).length;
  const [best] = text
    .split(/(?<=[。！？；\n])/)
    .map((sentence) => ({ sentence: sentence.trim(), shared: common(sentence) }))
    .filter(({ shared }) => shared > 0)
    .sort((one, other) => other.shared - one.shared);
  return best?.sentence;
}
