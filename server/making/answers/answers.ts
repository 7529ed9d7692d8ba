import { isExample } from '../study/notes';
import { withoutAsides } from '../study/told';
import { isForeign } from '../study/words';
import { type Answer, has, type Known, standsIn } from './known';
import { looksFor } from './looks';
import { type Passage, passagesOf } from './passages';
import {
  COMMON,
  DIFFERS,
  lettersIn,
  RAREST,
  readQuestion,
  saysMore,
  sidesIn,
  TELLING,
  type Term,
  termsIn,
} from './question';
import { type Found, rankedBy, suretyOf } from './ranking';
import { thingsIn } from './same-words';

export type Answers = {
  found: Answer[];
  /** What comes closest, where nothing answers the question. */
  close: Answer[];
  /** It names nothing that could be looked for. */
  isEmpty: boolean;
};

/** What is likelier than not answers. */
export const SURE = 0.5;
/** What is less sure has nothing to do with it, nor what is hardly surer and names nothing that is asked for. */
const [LEAST, NEAR] = [0.015, 0.1];
/** So likely, compared with the likeliest, is what else may answer, and what comes close. */
const [ALSO, CLOSE] = [0.3, 0.03];
const MOST = 3;
/** Beside a short answer there is room for others. */
const SHORT = 60;
const MOST_BEFORE = 4;

/** Passages with how likely each answers a question, the likeliest first. */
function rankedAfter(message: string, passages: Passage[], before: string[]): Found[] {
  const last = before.length
    ? rankedAfter(before.at(-1) ?? '', passages, before.slice(-MOST_BEFORE, -1))[0]?.passage
    : undefined;
  return rankedBy(looksFor(readQuestion(message, before), passages, last), passages);
}

/** "1895.4《马关条约》 李鸿章" with the points below it, where it has some. */
const withPoints = (one: Passage, all: Passage[]) =>
  all.find(
    ({ isList, title, said }) => isList && title === one.title && said.startsWith(`${one.said}：（1）`),
  ) ?? one;
const answersIn = (found: { passage: Passage }[], all: Passage[] = []): Answer[] =>
  found.map(({ passage }) => {
    const { title, text } = withPoints(passage, all);
    return { title, sentence: text };
  });

/** Whether it stands there, in these words or in others: "挂水" in "输液", but not "数学" in "多数学校", nor "戊戌变法" in "改革". */
const isNamedIn = ({ places }: Passage, { word }: Term) =>
  places.some((place) => place.includes(word) && standsIn(place, word)) ||
  thingsIn(word).some(
    ({ said, others }) =>
      said.includes(word) && others.some((one) => places.some((place) => place.includes(one))),
  );

/** What a question names first, where it surely names that: "怎么检验Cl-" is about Cl-. */
const SUBJECT = 7;
function subjectOf(terms: Term[], asked: string) {
  const first = terms.find(({ word }) => isForeign(word)) ?? terms[0];
  // Who tells a story first comes to what they ask later.
  const isSure =
    !!first && (first.weight > SUBJECT || isForeign(first.word)) && !/\S[，,。\s]+\S/.test(asked);
  return isSure ? first : undefined;
}

/** What is told of 冷锋 answers nothing that is asked of 暖锋, but what is told of 叶酸 who asks "备孕怎么吃叶酸". */
function isMeant(passage: Passage, terms: Term[], asked: string) {
  const subject = subjectOf(terms, asked);
  return terms.some(
    (term) => (!subject || term === subject || term.weight >= RAREST - COMMON) && isNamedIn(passage, term),
  );
}
/** "胰岛素由两条肽链组成" shares a rare word with what is asked of 血红蛋白, and is about neither. */
export function isOfAnother(passage: Passage, terms: Term[], asked: string, all: Passage[]) {
  const subject = subjectOf(terms, asked);
  if (!subject || isNamedIn(passage, subject)) return false;
  const rare = terms.filter(({ weight }) => weight >= RAREST - COMMON);
  const isAsked = (name: string) => rare.some(({ word }) => name.startsWith(word) || name.endsWith(word));
  return !passage.names.some(isAsked) || all.some((one) => isNamedIn(one, subject));
}

/** "连带保证" for "连带责任保证" */
const isShortFor = (short: string, name: string) =>
  short.length > 3 &&
  name.length <= short.length + 3 &&
  name.startsWith(short.slice(0, 2)) &&
  name.endsWith(short.slice(2));

/** Whether a passage begins with a name, or with another for the same: "DU：空腹痛" for "DU疼痛". */
function isOf({ names: [name = ''] }: Pick<Passage, 'names'>, side: string) {
  const others = thingsIn(side).flatMap(({ said, others }) => (said.includes(side) ? others : []));
  return (
    name.length > 1 &&
    [side, ...others].some(
      (one) =>
        (name.startsWith(one) && has(name, one)) ||
        (one.startsWith(name) && has(one, name)) ||
        isShortFor(one, name),
    )
  );
}

/** What is asked about, in letters alone: "DU疼痛" */
const nameIn = (asked: string) =>
  lettersIn(
    termsIn(asked)
      .map(({ word }) => word)
      .join(''),
  );

/** What tells two things apart: what begins with each of them, or else what speaks of both. */
function toldOfEach(passages: Passage[], sides: string[], asked: string): Answer[] {
  const names = sides.map(nameIn);
  const bestOf = (question: string, isFit: (one: Passage) => boolean) =>
    rankedAfter(question, passages.filter(isFit), []).slice(0, 1);
  const each = names.map((name) => {
    const namesOthers = ({ said }: Passage) =>
      names.some((other) => other !== name && has(lettersIn(said), other));
    const alone = bestOf(name, (one) => isOf(one, name) && !namesOthers(one));
    return alone.length ? alone : bestOf(name, (one) => isOf(one, name));
  });
  // "犯罪未遂" and "犯罪中止" are told apart by "未遂" and "中止".
  const words = sides.map((side) => termsIn(side).map(({ word }) => word));
  const apart = words.flatMap((own) => own.find((word) => !words.every((all) => all.includes(word))) ?? []);
  const namesBoth = (text = '') => apart.length > 1 && apart.every((word) => has(text, word));
  // "未遂和中止怎么区分：…"
  const headed = bestOf(asked, ({ names }) => names.some((name) => DIFFERS.test(name) && namesBoth(name)));
  const isWhole = each.every(({ length }) => length);
  return answersIn(
    headed.length
      ? headed
      : isWhole
        ? each.flat()
        : bestOf(asked, ({ text }) => namesBoth(text.toLowerCase())),
    passages,
  );
}

/** "过氧化钠和水反应的方程式" is the one that begins with both. */
const ASKS_OF_REACTION = /反应|方程式|生成/;
const LEFT_SIDE = /\S+(?=[=＝⇌])/g;
function reactionOf(passages: Passage[], asked: string) {
  const sides = sidesIn(asked).map((side) => termsIn(side).slice(0, 1));
  return passages
    .flatMap((passage) => {
      const begins = passage.places[0]?.match(LEFT_SIDE) ?? [];
      const isIt = (left: string) =>
        sides.flat().every((term) => isNamedIn({ ...passage, places: [left] }, term));
      return !passage.isList && begins.some(isIt) ? { passage } : [];
    })
    .slice(0, sides.length > 1 ? 1 : 0);
}

/** "苛勒提出了哪些理论", and not "什么是红处方" */
const ASKS_OF_ONE = /谁|哪/;
/** So much is the weight of what hardly any other text speaks of. */
const RARE = 5;
/**
 * "谁提出的白板说" is answered by what speaks of that, and by no other who "提出" something. What a paper tells of 砖墙 comes after
 * what notes say of 砖柱, where that is asked for.
 */
function onSubject(found: Found[], telling: Term[]) {
  const isNotedOn = (term: Term) =>
    found.some(({ passage }) => !passage.isAnswer && isNamedIn(passage, term));
  const isOn = ({ passage }: Found) => {
    const left = telling.filter((term) => !isNamedIn(passage, term));
    // Who tells more says it in everyday words, which notes have otherwise.
    return passage.isAnswer ? !left.some(isNotedOn) : !left.length || telling.length > 1;
  };
  const isKnown = telling.some((term) => found.some(({ passage }) => isNamedIn(passage, term)));
  return isKnown && found[0] && !isOn(found[0])
    ? [...found.filter(isOn), ...found.filter((one) => !isOn(one))]
    : found;
}

/** "蝙蝠是鸟吗", "能不能开排气扇" */
const ASKS_WHETHER = /[吗嘛]|(\p{Script=Han})不\1|对错|真的/u;

/** Nothing without a name or a number answers these. */
const ASKS_FOR_ONE = /谁|什么时候|哪一?[年月天]|多少/;

export const answersTo = (message: string, known: Known[], before: string[] = []) =>
  answersAmong(known.flatMap(passagesOf), message, before);

/**
 * "某公司…造成5人死亡,该事故属于较大事故" tells what becomes of these five: neither what of ten, nor how many it takes.
 */
const CASE = /某(?![些种])|甲.*乙|(?:患[者儿]|病人)[男女]/;
const amountsIn = (text: string): string[] => text.match(/\d+/g) ?? [];
function isOtherCase({ isAnswer, names: [asked = ''] }: Passage, message: string) {
  const [own, meant] = [amountsIn(asked), amountsIn(message)];
  // "成本500万，可变现净值430万，提多少" is another case than that of an exercise, however close it is.
  const isCase = meant.length > 1 || CASE.test(asked);
  return !!isAnswer && isCase && own.length > 0 && !own.some((one) => meant.includes(one));
}

/** "别嘌醇急性期不要刚开始用" tells nobody what to take, but whoever asks whether to, or what not to. */
const FORBIDS = /不[要能可得宜]|禁[用忌止]|别(?=[用吃喝碰])/;
const ASKS_WHAT_TO_DO = /^(?!.*(?:[不没禁忌别]|吗)).*(?:[用吃喝做选放][什啥哪]|怎么[办做救治处])/;
const isForbidden = ({ said }: Passage, message: string) =>
  ASKS_WHAT_TO_DO.test(message) && FORBIDS.test(said.split(/[，,。；]/, 1)[0] ?? '');

/** "较大 3 10 1000万" tells of one side of "死10个人是重大还是较大", and leaves open which of them it is. */
function isOfOneSide({ names: [name = ''], places: [own = ''] }: Passage, message: string) {
  const [before = [], after = []] = message.split('还是', 2).map(termsIn);
  const sides = [before.at(-1), after[0]].flatMap((side) => side?.word ?? []);
  const others = [...before, ...after].filter(({ word }) => /\p{L}/u.test(word) && !sides.includes(word));
  return (
    sides.length > 1 &&
    sides.some((side) => name.startsWith(side)) &&
    !others.some(({ word }) => own.includes(word))
  );
}

/** The passages that answer a question, which may go on from those `before`. */
export function answersAmong(all: Passage[], message: string, before: string[] = []): Answers {
  const passages = all.filter((one) => !isOtherCase(one, message));
  const { terms, letters, sides, wanted, goesOn } = readQuestion(message, before);
  const answered = (found: Answer[], close: Answer[] = []) => ({ found, close, isEmpty: false });
  if (!terms.length && !letters.length) return { ...answered([]), isEmpty: true };
  const last = before.at(-1);
  if (last && saysMore(message)) {
    const { found: told } = answersAmong(passages, last, before.slice(-MOST_BEFORE, -1));
    const isNew = ({ sentence }: Answer) =>
      /例/.test(message) ? /例|比如/.test(sentence) : !told.some((one) => one.sentence.includes(sentence));
    return answered(toldAmong(passages, last).filter(isNew).slice(0, MOST));
  }
  const reaction = ASKS_OF_REACTION.test(message) ? reactionOf(passages, message) : [];
  if (reaction.length) return answered(answersIn(reaction));

  const telling = terms.filter(({ weight }) => weight >= TELLING);
  const rare = telling.filter(({ weight }) => weight >= RARE);
  const [best, ...others] = onSubject(rankedAfter(message, passages, before), rare);
  const each = sides.length ? toldOfEach(passages, sides, message) : [];
  if (each.length) return answered(each);
  if (!best) return answered([]);
  const beside = (share: number) =>
    answersIn(
      [best, ...others.filter(({ likely }) => likely >= share * best.likely)].slice(0, MOST),
      passages,
    );
  // "诉讼时效多长" names the heading, and below that a number is told.
  const [, head = ''] = best.passage.names;
  const isHeaded = !!head && lettersIn(message).includes(head) && !!wanted?.(best.passage.said);
  // Nothing else speaks of it: "苛勒提出了哪些理论" and "苛勒 顿悟说".
  const isWhole =
    ASKS_OF_ONE.test(message) &&
    rare.length > 0 &&
    telling.every((term) => isNamedIn(best.passage, term)) &&
    !others.some(({ passage }) => rare.some((term) => isNamedIn(passage, term)));
  const tellsAll = ({ passage }: Found) =>
    telling.every((term) => isNamedIn(passage, term)) && !!wanted?.(passage.said);
  const isOnly = ASKS_FOR_ONE.test(message) && rare.length > 0 && tellsAll(best) && !others.some(tellsAll);
  const surety = isHeaded || isWhole || isOnly ? 1 : suretyOf(best);
  const isNamed = isMeant(best.passage, terms, message);
  // What is wrong answers only whether it is so.
  const isDenied = !!best.passage.isDenial && !ASKS_WHETHER.test(message);
  const isLacking = ASKS_FOR_ONE.test(message) && !!wanted && !wanted(best.passage.text);
  const isSure = surety >= SURE && isNamed && !isOfAnother(best.passage, terms, message, passages);
  const isOpen =
    !!best.passage.isToDo || isForbidden(best.passage, message) || isOfOneSide(best.passage, message);
  if (!isSure || isDenied || isLacking || isOpen || sides.length)
    return answered([], surety < LEAST || (surety < NEAR && !isNamed && !goesOn) ? [] : beside(CLOSE));
  return answered(beside(ALSO).slice(0, best.passage.text.length > SHORT ? 1 : MOST));
}

/** What speaks most of a question, for whoever sees by themselves what is beside the point. */
export const sentencesOn = (asked: string, known: Known[]): Answer[] =>
  answersIn(rankedAfter(asked, known.flatMap(passagesOf), []));

/** What says so much of a topic tells of it, and where nothing does, what says this much. */
const [OF_TOPIC, ENOUGH] = [0.7, 0.5];

/** All that is told of a topic, the closest first, also `whole` with what it stands under. Lists only repeat it. */
export const toldOf = (topic: string, known: Known[]) => toldAmong(known.flatMap(passagesOf), topic);
function toldAmong(all: Passage[], topic: string): (Answer & { whole: string })[] {
  const passages = all.filter(
    ({ isList, isToDo, said }) =>
      !isList && !isToDo && !isExample({ text: said }) && withoutAsides(said) !== topic,
  );
  const question = readQuestion(topic);
  const name = nameIn(topic);
  const found = looksFor(question, passages)
    .map(({ above = 0, far = 0 }, at) => {
      const passage = passages[at] as Passage;
      // All below "妇产" tells of 妇产科, whatever it says.
      const isBelow = isOf({ names: passage.names.slice(1) }, name);
      const isOn = isBelow || isMeant(passage, question.terms, topic);
      return { passage, above: isBelow ? 1 : above, share: above + far, isOn };
    })
    .filter(({ above, isOn }) => above >= ENOUGH && isOn)
    .sort((one, other) => other.share - one.share);
  const most = found.some(({ above }) => above >= OF_TOPIC) ? OF_TOPIC : ENOUGH;
  return found
    .filter(({ above }) => above >= most)
    .map(({ passage: { title, said, text } }) => ({ title, sentence: said, whole: text }));
}
