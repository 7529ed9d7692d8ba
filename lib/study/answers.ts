/** A sentence can do without these; between figures they count: "3.14". */
const MARKS = /[\s;?、。…"'“”‘’《》〈〉「」『』【】·]|!(?!=)|(?<!\d)[,.:]|[,.:](?!\d)/g;
/** Beside words, these are no more than that: "线粒体/叶绿体". Elsewhere they make a formula. */
const BESIDE_WORDS = /(?<=\p{Script=Han})[-/()[\]](?!\d)|[-/()[\]](?=\p{Script=Han})/gu;

/** A typed answer without what tells nothing: how wide its signs are, capitals, blanks and punctuation. */
function compared(text: string) {
  const narrow = text
    .toLowerCase()
    .replace(/[！-～]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
    .replace(/[–—−]+|(?<=.)[~〜]/g, '-')
    // Two numbers stay apart, "1895 2亿", and one that is written in groups is one: "30,000".
    .replace(/(?<=\d)[\s,;、]+(?=\d)/g, ',')
    .replace(/(?<![\d,])\d{1,3}(?:,\d{3})+(?![\d,])/g, (number) => number.replaceAll(',', ''));
  return narrow.replace(MARKS, '').replace(BESIDE_WORDS, '') || narrow;
}

/** Several answers are typed in the order of their gaps. */
export const isRightAnswer = (typed: string, answers: (string | number)[]) =>
  compared(typed) === compared(answers.join());

type QuizQuestion = { answer?: string | number | null; options: string[] };

/** Where the right option stands, or -1. An answer is a letter, a place from 0, or the option's own text. */
export function getQuizCorrectIndex({ answer, options }: QuizQuestion) {
  if (typeof answer === 'number') return answer;
  const text = answer?.trim() ?? '';
  if (/^[a-f]$/i.test(text)) return 'ABCDEF'.indexOf(text.toUpperCase());
  return text && Number.isFinite(Number(text)) ? Number(text) : options.indexOf(text);
}
