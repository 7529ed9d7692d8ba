import { inOrder } from '../calendar/occasions';
import { type Entry, entriesIn, nameOf, planIn, shownAs, withEntries } from '../calendar/standing';
import { timesIn } from '../calendar/times';
import { meantBy } from '../calendar/understanding';
import { isThen, saysWhen, whensIn } from '../calendar/whens';
import { knownIn } from '../subject';
import type { Part, Skill } from '../turn';
import { inWords, TO_WRITE } from './reminding';

/** Puts back what was changed or called off, and takes away what was written: "改回去", "周三还是加回来吧". */
export const undoing: Skill = {
  tool: 'plan_study',
  fits: (turn) => meantBy(turn)?.does === 'undo',
  reply(turn) {
    const meant = meantBy(turn);
    const deeds = meant?.does === 'undo' ? meant.deeds : [];
    if (!deeds.length) return [{ say: '这次对话里没有从日历拿掉过什么，不用恢复，都还在。' }];
    const whens = whensIn(turn.message, timesIn(turn.message)).filter(saysWhen);
    return deeds.flatMap(({ card, left, before }): Part[] => {
      if (!before)
        return [
          { decided: card, as: 'dismissed' },
          { say: `好的，「${card.card_data.eventTitle}」已经从日历里拿掉了。` },
        ];
      const names = left.map(nameOf);
      const isLeft = (one: Entry) => names.includes(nameOf(one));
      // Of what was called off, only some: "遛狗加回来", "周三还是加回来吧"
      const old = entriesIn(before).map(nameOf);
      const isMeant = (one: Entry) =>
        whens.some((when) => isThen(when)(one)) || !!knownIn(turn.message, one.title, 2);
      const some = left.every((one) => old.includes(nameOf(one)))
        ? entriesIn(before).filter((one) => !isLeft(one) && isMeant(one))
        : [];
      // What was changed by hand since stays so.
      const made = card.status === 'confirmed' ? entriesIn(card) : [];
      const isStill = (one: Entry) => made.some((other) => nameOf(other) === nameOf(one));
      const byHand = made
        .filter((one) => !isLeft(one) && !old.includes(nameOf(one)))
        .map(({ title }) => title);
      const isChanged = ({ title }: Entry) => {
        const at = byHand.indexOf(title);
        return at >= 0 && byHand.splice(at, 1).length > 0;
      };
      const entries = some.length
        ? inOrder([...left, ...some])
        : entriesIn(before).filter((one) => isLeft(one) || !(isStill(one) || isChanged(one)));
      if (!entries.length) return [{ say: '这之后你在日历里自己改过它，就照你改的留着。' }];
      const status = before.was_written ? 'confirmed' : 'pending';
      return [
        { say: inWords(entries) + (before.was_written ? '日历里已经恢复了。' : TO_WRITE) },
        {
          card: 'calendar',
          data: shownAs(entries, planIn(before) || undefined),
          instead: { ...withEntries(card, left), status },
          again: before,
        },
      ];
    });
  },
};
