import { type Entry, entriesIn, nameOf, planIn, shownAs } from '../standing';
import type { Part, Skill } from '../turn';
import { inOrder } from './occasions';
import { inWords, TO_WRITE } from './reminding';
import { timesIn } from './times';
import { meantBy } from './understanding';
import { isThen, saysWhen, whensIn } from './whens';

/** Puts back what was changed or called off, and takes away what was written: "改回去", "周三还是加回来吧". */
export const undoing: Skill = {
  tool: 'plan_study',
  fits: (turn) => meantBy(turn)?.does === 'undo',
  reply(turn) {
    const meant = meantBy(turn);
    const whens = whensIn(turn.message, timesIn(turn.message)).filter(saysWhen);
    return (meant?.does === 'undo' ? meant.deeds : []).flatMap(({ card, left, before }): Part[] => {
      if (!before)
        return [
          { decided: card, as: 'dismissed' },
          { say: `好的，「${card.card_data.eventTitle}」已经从日历里拿掉了。` },
        ];
      const names = left.map(nameOf);
      const isLeft = (one: Entry) => names.includes(nameOf(one));
      const some = entriesIn(before).filter((one) => !isLeft(one) && whens.some((when) => isThen(when)(one)));
      // What was changed by hand since stays so.
      const made = card.status === 'confirmed' ? entriesIn(card).map(nameOf) : [];
      const entries = some.length
        ? inOrder([...left, ...some])
        : entriesIn(before).filter((one) => isLeft(one) || !made.includes(nameOf(one)));
      const status = before.was_written ? 'confirmed' : 'pending';
      return [
        { say: inWords(entries) + (before.was_written ? '日历里已经恢复了。' : TO_WRITE) },
        {
          card: 'calendar',
          data: shownAs(entries, planIn(before) || undefined),
          instead: { ...card, status },
          again: before,
        },
      ];
    });
  },
};
