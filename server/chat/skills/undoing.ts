import { entriesIn, nameOf } from '../calendar/standing';
import { timesIn } from '../calendar/times';
import { meantBy } from '../calendar/understanding';
import { isThen, saysWhen, whensIn } from '../calendar/whens';
import type { Entry } from '../records';
import { knownIn } from '../subject';
import type { Part, Skill } from '../turn';
import { inWords, TO_WRITE } from './reminding';

/** Puts back what was changed or called off, and takes away what was written: "改回去", "周三还是加回来吧". */
export const undoing: Skill = {
  tool: 'plan_study',
  fits: (turn) => meantBy(turn)?.does === 'undo',
  reply(turn) {
    const { message, proposed, standing } = turn;
    const meant = meantBy(turn);
    if (meant?.does !== 'undo') return [];
    const { deeds, offer } = meant;
    if (offer)
      return [
        { say: inWords(entriesIn(offer)) + TO_WRITE },
        { card: offer.card_type, data: offer.card_data, instead: proposed },
      ];
    if (!deeds.length) return [{ say: '这次对话里没有从日历拿掉过什么，不用恢复，都还在。' }];
    const whens = whensIn(message, timesIn(message)).filter(saysWhen);
    const there = standing.flatMap(entriesIn).map(nameOf);
    return deeds.flatMap((undone): Part[] => {
      const { added, removed } = undone.did;
      if (!removed.length)
        return [
          { undone, entries: [] },
          { say: `好的，「${undone.card_data.eventTitle}」已经从日历里拿掉了。` },
        ];
      // What was changed by hand since stays so.
      const byHand = added.filter((one) => !there.includes(nameOf(one))).map(({ title }) => title);
      const isChanged = ({ title }: Entry) => {
        const at = byHand.indexOf(title);
        return at >= 0 && byHand.splice(at, 1).length > 0;
      };
      // Of what was called off, only some: "遛狗加回来", "周三还是加回来吧"
      const isMeant = (one: Entry) =>
        whens.some((when) => isThen(when)(one)) || !!knownIn(message, one.title, 2);
      const some = added.length ? [] : removed.filter(isMeant);
      const entries = some.length ? some : removed.filter((one) => !isChanged(one));
      if (!entries.length) return [{ say: '这之后你在日历里自己改过它，就照你改的留着。' }];
      return [{ undone, entries }, { say: `${inWords(entries)}日历里已经恢复了。` }];
    });
  },
};
