/**
 * Learns from the marked questions in `samples/` which line of somebody's notes answers a question: `npm run learn`.
 *
 * A sample is a text as somebody has it, below its title, and then what is asked of it in everyday words, with some letters
 * of the line that answers it: "? 宝宝脑门上那块软的啥时候长好 => 闭合". What is asked after that goes on in the same line:
 * "? 前囟什么时候闭合 => 1～1.5岁 / 后面那个呢 => 6～8周". Several lines are parted by "&", and what isn't told there is "无".
 */
import { readdirSync, readFileSync } from 'node:fs';
import { type Choice, writeWeights } from '../../../learnt/weights';
import type { Known } from '../known';
import { looksFor } from '../looks';
import { type Passage, passagesOf } from '../passages';
import { readQuestion } from '../question';
import { ANSWERS, againstNone, LIKELY, rankedBy } from '../ranking';

const FOLDER = 'server/making/answers/learnt/samples';
/** What else the learner has, and what everybody has. */
const BESIDE = [7, 13];
const GIVEN = [
  'server/seed/library/新手资料/1-怎样复习才记得牢.pdf.md',
  'server/seed/library/新手资料/新手指南/1-三分钟上手翎学.md',
];
const given = GIVEN.map((path): Known => ({ title: path, text: readFileSync(path, 'utf8') }));

/** What the text doesn't tell. */
const UNTOLD = '无';

/** So much longer may be what tells the same. */
const MOST = 1.5;

type Sample = Known & { asked?: undefined; questions: { said: string; told: RegExp[] }[][] };

export const samples = () =>
  readdirSync(FOLDER).flatMap((file) =>
    readFileSync(`${FOLDER}/${file}`, 'utf8')
      .split(/^(?=《[^《》\n]+》$\n)/m)
      .map((part): Sample => {
        const [, title = '', text = ''] = /^《([^\n]+)》\n(.*?)\n+(?=\? )/s.exec(part) ?? [];
        const questions = part.split('\n').flatMap((line) =>
          line.startsWith('? ')
            ? [
                line
                  .slice(2)
                  .split(' / ')
                  .map((one) => {
                    const [said = '', told = ''] = one.split(' => ');
                    return { said, told: told.split(' & ').map((one) => new RegExp(one, 'i')) };
                  }),
              ]
            : [],
        );
        return { title, text, isOwn: true, questions };
      }),
  );

/** Each question with passages among which it is answered, or isn't: there may be many others, or few. */
type Asked = Choice & { passages: Passage[] };
function asked(all: Sample[]): Asked[] {
  return all.flatMap(({ questions, ...own }, place) => {
    const beside = BESIDE.map((by) => all[(place + by) % all.length] as Known).map(passagesOf);
    const others = [...beside.flat(), ...given.flatMap(passagesOf)];
    const told = passagesOf(own);
    const rightFor = (parts: RegExp[]) =>
      told
        .filter(({ text }) => parts.every((part) => part.test(text)))
        .sort((one, other) => one.text.length - other.text.length);
    return questions.flatMap((asked, place) => {
      let last: Passage | undefined;
      // Whoever has asked one thing asks another, too, that has nothing to do with it.
      const [before] = questions.at(place - 1) ?? [];
      return asked.flatMap(({ said, told: parts }, turn) => {
        const question = readQuestion(
          said,
          asked.slice(0, turn).map(({ said }) => said),
        );
        const right = rightFor(parts);
        if (!right[0] && parts[0]?.source !== UNTOLD) console.log(`no line tells “${said}”`);
        // What tells as much beside much else is no better.
        const most = MOST * (right[0]?.text.length ?? 0);
        const isRight = (one: Passage) => right.includes(one) && !(one.isList && one.text.length > most);
        const among = (passages: Passage[], after = question, of = last) => ({
          passages,
          options: looksFor(after, passages, of),
          isRight: passages.map(isRight),
        });
        const all = [...told, ...others];
        const choices = [all, told, ...(turn ? [] : [others, beside[0] ?? []])].map((one) => among(one));
        last = right[0];
        if (turn || !before) return choices;
        return [...choices, among(all, readQuestion(said, [before.said]), rightFor(before.told)[0])];
      });
    });
  });
}

/** Whether the likeliest passage answers. */
function sureOf({ options, isRight, passages }: Asked): Choice[] {
  const [best] = rankedBy(options, passages);
  const is = !!best && !!isRight[passages.indexOf(best.passage)];
  return best ? [{ options: againstNone(best), isRight: [is, !is] }] : [];
}

if (process.argv[1]?.endsWith('answers/learnt/learn.ts')) {
  const all = asked(samples());
  writeWeights(
    all.filter(({ isRight }) => isRight.includes(true)),
    LIKELY,
  );
  writeWeights(all.flatMap(sureOf), ANSWERS);
}
