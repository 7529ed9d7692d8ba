/** Words that questions and wishes are made of, whatever they are about. */
const ASKING =
  /请问|怎么样|怎么办?|怎样|如何|有?什么|为什么|哪里|哪儿|哪个?|有?哪些|可以|能不能|能否|是否|有没有|多少|一直|一个?|一下|我们?|你们?|自己|想要?|希望|增加|支持|功能|软件|时候|区别|不同|差别|讲讲|说说|介绍|讲解|解释|[的了吗呢吧是在把被和与]|[^a-z\d\u4e00-\u9fff]+/g;
/** A Latin word, or two characters: Chinese has no blanks between words. */
const TERM = /[a-z\d]{2,}|[\u4e00-\u9fff](?=([\u4e00-\u9fff]))/g;
const LONGEST = 300;

/** A text, and how surely it tells what the thing is about, up to 1. */
export type Telling = [text: string, surety: number];

/** A topic that somebody names, to be held against what their texts say. */
export function inquiry(question: string) {
  const asked = question.slice(0, LONGEST).toLowerCase();
  const tells = Array<boolean>(asked.length).fill(true);
  for (const { 0: word, index } of asked.matchAll(ASKING)) tells.fill(false, index, index + word.length);
  const letters = tells.filter(Boolean).length;
  const terms = [...asked.matchAll(TERM)]
    .map(({ 0: word, 1: next = '', index }) => ({ term: word + next, index }))
    .filter(({ index }) => tells[index] || tells[index + 1]);

  return {
    /** It names nothing that could be looked for. */
    isEmpty: !terms.length,
    /** How many letters of it name something. */
    letters,
    /** What it names, without the words of asking. */
    subject: Array.from(asked, (letter, place) => (tells[place] ? letter : ' '))
      .join('')
      .replace(/ +/g, ' ')
      .trim(),
    touches(text: string) {
      const told = text.toLowerCase();
      return terms.some(({ term }) => told.includes(term));
    },
    /** How much of it these texts speak of together, from 0 to 1. */
    shareIn(texts: Telling[]) {
      const sure = Array<number>(asked.length).fill(0);
      const mark = (at: number, { length }: string, surety: number) => {
        for (let place = at; place < at + length; place++) sure[place] = Math.max(sure[place] ?? 0, surety);
      };
      for (const [text, surety] of texts) {
        const told = text.toLowerCase();
        for (const { term, index } of terms) if (told.includes(term)) mark(index, term, surety);
      }
      return sure.reduce((sum, surety, place) => (tells[place] ? sum + surety : sum), 0) / (letters || 1);
    },
  };
}
