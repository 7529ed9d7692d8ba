import { type Asked, type Known, sentencesIn } from './known';

/** Something that a text, a card or a question of a bank says. */
export type Fact = {
  title: string;
  /** What it is said of, as far as that is told: the front of a card, the beginning of a line, a heading. */
  about: string;
  said: string;
  heading: string;
  /** The heading and the line that it stands in. */
  near: string;
  /** Its document and the folder of that. */
  far: string;
  isAsked: boolean;
  /** One of a list, with all that it says. */
  item?: string;
  /** What it leads to. */
  list?: string;
  /** It tells of somebody in a case that is made up. */
  isExample?: boolean;
};

const SHORTEST = 3;
/** Some texts have no lines, and as many sentences as letters. */
const LONGEST_NEAR = 300;

/** Where a law is named and nothing told of it. */
const CITATION = /^(?:依据：)?(?:《[^》]+》)?第[\d一二三四五六七八九十百千]+条(?:第.款)?(?:[。；]|$)/;
/** It tells what many get wrong, leads on to what follows or back, or says where to press. */
const NO_STATEMENT =
  /^点开|资料库里|「我的|^(?:认为|误以为|以为|陷阱)|[：:]$|^(?:它们?|这|那|此|其中|所以|再看|下面|可以这样)/;
/** Somebody in a case that is made up. */
const EXAMPLE = /^例[：如]|(?<!\p{L})[甲乙丙](?![级等型醇烷苯])|的[甲乙丙]/u;
const MOST_LED = 20;
/** Under such a heading, each begins with what many get wrong. */
const MISTAKES = /误会|误区|错误|陷阱|误解/;
const LEAD = /^([^，。；：:？]{1,24}?)(?:（[^）]*）)?[：:\t\u3000]/;

export function factsOf({ title, text, within = '', asked }: Known): Fact[] {
  const far = `${title} ${within}`.slice(0, LONGEST_NEAR);
  if (asked)
    return asked.flatMap((one) => {
      const said = toldBy(one);
      return said ? { title, about: one.question, said, heading: '', near: '', far, isAsked: true } : [];
    });
  const all = sentencesIn(text);
  return all.flatMap(({ heading: above, line, isItem, sentence }, place): Fact[] => {
    if (sentence.length < SHORTEST) return [];
    // The list of a short text stands under its title.
    const heading = (above.replace(/^#+ */, '') || (isItem ? title : '')).slice(0, LONGEST_NEAR);
    const near = `${heading === title ? '' : heading}\n${line.slice(0, LONGEST_NEAR)}`;
    const fact = { title, heading, near, far, isAsked: false };
    const list = /[：:]$/.test(sentence) ? listAfter(all, place) : '';
    const lead = line.length < LONGEST_NEAR ? line.trim().replace(/^所以/, '') : sentence;
    if (list) return [{ ...fact, about: heading, said: lead, list }];
    const item = isItem ? line.trim() : undefined;
    if (item && MISTAKES.test(heading))
      return item.startsWith(sentence) ? [{ ...fact, about: '', said: `「${heading}」之一：${item}` }] : [];
    if (NO_STATEMENT.test(sentence) || !sentence.replace(CITATION, '')) return [];
    const label = LEAD.exec(line)?.[1];
    // What is no sentence by itself says something only under its heading.
    const isPart = isItem && !label && heading && !/[。！？]$/.test(sentence);
    const said = isPart ? `${heading}：${sentence}` : sentence;
    const isExample = EXAMPLE.test(sentence) || label === '例';
    return [{ ...fact, about: label ?? heading, said, item, isExample }];
  });
}

type Sentences = ReturnType<typeof sentencesIn>;

/** What a sentence leads to. */
function listAfter(all: Sentences, place: number) {
  const next = all.slice(place + 1, place + 1 + MOST_LED);
  const end = next.findIndex(({ isItem, heading }) => !isItem || heading !== all[place]?.heading);
  const lines = next.slice(0, end < 0 ? MOST_LED : end).map(({ line }) => line.trim());
  return [...new Set(lines)].map((line, number) => `（${number + 1}）${line}`).join('');
}

const BLANK = /[（(]\s*[）)]|[＿_]{2,}/;
const WRONG = /^(?:错误?|×|F|false)$/i;
const RIGHT = /^(?:正确|对|√|T|true)$/i;

/** The back of a card on a gap says what belongs there, and then the whole sentence. */
function filled(question: string, answer: string) {
  const [word = '', ...rest] = answer.split(/\s*\n\s*/);
  const sentence = question.replace(BLANK, () => word);
  return rest.join('\n').includes(sentence) ? sentence : question.replace(BLANK, () => answer);
}

/** A question as the statement that it asks for, with its explanation. */
function toldBy({ question, answer, why }: Asked) {
  const reason = why.replace(CITATION, '');
  if (WRONG.test(answer) || (reason && /^下列不|不正确|错误的/.test(question))) return reason;
  if (RIGHT.test(answer)) return question + reason;
  const name = question.replace(/^简述|[。.]$/g, '');
  const told = BLANK.test(question)
    ? filled(question.replace(/^下列/, ''), answer)
    : `${name}${/[？?：:]$/.test(name) ? '' : '：'}${answer}`;
  return (told.replace(/(?<![。！？])$/, '。') + reason).replace(/\s*\n\s*/g, ' ');
}

/** One that speaks of a made-up case or of what is to be chosen says little outside its question. */
export const isOfExercise = ({ said }: Fact) => EXAMPLE.test(said) || /^关于/.test(said);
