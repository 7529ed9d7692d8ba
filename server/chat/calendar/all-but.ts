/*
 * Turns a message that spares some things into steps for the rest. allBut sorts what was told into
 * kept and other parts, adding times that no part holds, then asks whether the rest is called off.
 * If so, it names the entries meant by their own day and hour; if not, movedBut looks for a move.
 * Undefined means that nothing is kept or no move was found, an empty list that calling off meets
 * nothing.
 */
import { type Part, read, type Told } from '../learnt/read';
import type { Entry } from '../records';
import { entriesOn, isAt, type Offered, thenOf } from './changes';
import { whichIn } from './slots';
import { BREAK, type Step, stepsIn } from './things';
import { timesIn } from './times';

/** Before what is kept: "只留6号和7号的" … */
const ONLY = /(?:只(?:要(?!取消|删|去掉|拿掉)|留|剩)|保留|除了?|不是)[^\s，,。的]*$/;
/** … or behind it: "7号的留着" */
const STAYS =
  /^(?:(?!只|保留)[^\s，,。])*?(?:留(?=[着下吧]|$)|照[旧常](?!上[班学课])|的还[要去]|[不别][要用]?(?:取消|删|撤|动|去掉|拿掉|改|挪|换|调|推))/;
/** Whether something is spoken of, by its name or by when it is. */
function isOf(said: string, some: Part[]) {
  const times = some.flatMap(({ time }) => time ?? []);
  const names = some.flatMap(({ time, text }) => (time ? [] : text.toLowerCase()));
  return {
    isThen: isAt(whichIn(said, times)),
    isCalled: ({ title, subject = '' }: Entry) =>
      names.some((name) => `${title} ${subject}`.toLowerCase().includes(name)),
    hasTimes: times.length > 0,
    hasNames: names.length > 0,
  };
}
/** "6号以后的改到早上7点，周末的不改" */
function movedBut(told: Told, kept: Part[], parts: Part[], things: Offered[]): Step[] | undefined {
  const [step, ...others] = stepsIn({ ...told, parts });
  const isLeft = isOf(told.said, kept).isThen;
  const areMeant = !others.length && step?.wish === 'changes' && step.now.length > 0 && step.next.length > 0;
  const isMeant = isAt(step?.now ?? []);
  // Weekend entries after the 6th are meant by "6号以后", too, so they have to be taken out one by
  // one.
  const now = things.flatMap(entriesOn).filter((one) => isMeant(one) && !isLeft(one));
  return areMeant && now.length ? [{ ...step, now: now.map(thenOf) }] : undefined;
}
/** "只留这周末的，后面几周的都删掉", "除了周三的都取消" and "6号到8号的取消，7号的留着" call off all but what is kept. */
export function allBut(told: Told, things: Offered[]): Step[] | undefined {
  const { said, parts, wish, names } = told;
  const isKept = ({ index, end }: Part) => ONLY.test(said.slice(0, index)) || STAYS.test(said.slice(end));
  const asides = timesIn(said).filter(({ index }) => !parts.some(({ time }) => time?.index === index));
  const more = asides.map(
    (time): Part => ({ ...time, time, is: 'never', text: said.slice(time.index, time.end), goesOn: false }),
  );
  const kept = [...parts, ...more].filter(isKept);
  const others = parts.filter((part) => !kept.includes(part));
  if (!kept.length) return;
  // Of "6号到8号的取消，7号的留着" only the first clause is read again, as the other holds the kept "7号".
  const clauses = said.split(BREAK).filter((one) => one && !kept.some(({ text }) => one.includes(text)));
  const isOff =
    wish === 'declines' ||
    (clauses.length > 0 && read(clauses.join('，'), 'reminder', undefined, names).wish === 'declines');
  if (!isOff) return movedBut(told, kept, others, things);
  const [left, off] = [isOf(said, kept), isOf(said, others)];
  const isLeft = (one: Entry) => left.isThen(one) || left.isCalled(one);
  // What wasn't told narrows nothing, while a time and a name told together must both fit.
  const isMeant = (one: Entry) =>
    !isLeft(one) && (!off.hasTimes || off.isThen(one)) && (!off.hasNames || off.isCalled(one));
  // "只留周三的" is said of what is on Wednesdays, too.
  const isOfSame = !others.length && left.hasTimes;
  // With one thing on Wednesday and Friday and another on Thursday alone, "只留周三的" calls off just
  // the Friday.
  const now = things
    .map(entriesOn)
    .flatMap((own) => (isOfSame && !own.some(isLeft) ? [] : own.filter(isMeant).map(thenOf)));
  return now.length ? [{ wish: 'declines', names: [], now, next: [], areThese: true }] : [];
}
