import { entriesIn, nameOf } from '../calendar/standing';
import { meantBy } from '../calendar/understanding';
import type { Entry } from '../records';
import { knownIn } from '../subject';
import type { Part, Skill } from '../turn';
import { toRemove } from './changing';
import { declined, inWords, TO_WRITE } from './reminding';

const HAS_NONE = '这次对话里没有从日历拿掉过什么，不用恢复，都还在。';

/** Puts back what was changed or called off: "改回去", "遛狗还是加回来吧". What was only written is taken away once that was agreed to. */
export const undoing: Skill = {
  tool: 'plan_study',
  fits: (turn) => meantBy(turn)?.does === 'undo',
  reply({ message, proposed, isOfProposed, earlier, offers, standing, done }) {
    const isNamed = ({ title, subject }: Entry) => !!knownIn(message, `${title}\n${subject}`, 2);
    const named = done.filter(({ did: { removed, added } }) => [...removed, ...added].some(isNamed));
    // What was only shown is declined, or gives way to what was offered before it.
    if (isOfProposed && proposed?.status === 'pending' && !named.length) {
      if (!earlier) return declined([proposed]);
      return [
        { say: inWords(entriesIn(earlier)) + TO_WRITE },
        { card: earlier.card_type, data: earlier.card_data, instead: proposed },
      ];
    }
    const all = named.length ? named : done;
    const deeds = all.filter(({ did }) => did.reply_id === all[0]?.did.reply_id);
    const [first] = deeds;
    if (!first) return [{ say: HAS_NONE }];
    const written = deeds.filter(({ did }) => !did.removed.length);
    if (written.length) {
      const there = offers.filter(({ id }) => written.some((one) => one.id === id));
      return there.length
        ? [{ say: '这些在日历里。不要了就说“好的”：' }, ...there.map(toRemove)]
        : [{ say: HAS_NONE }];
    }
    const left = standing.flatMap(entriesIn).map(nameOf);
    return deeds.flatMap((undone): Part[] => {
      const { added, removed } = undone.did;
      // What was changed by hand since stays so.
      const byHand = added.filter((one) => !left.includes(nameOf(one))).map(({ title }) => title);
      const isChanged = ({ title }: Entry) => {
        const at = byHand.indexOf(title);
        return at >= 0 && byHand.splice(at, 1).length > 0;
      };
      const some = added.length ? [] : removed.filter(isNamed);
      const entries = some.length ? some : removed.filter((one) => !isChanged(one));
      if (!entries.length) return [{ say: '这之后你在日历里自己改过它，就照你改的留着。' }];
      return [{ undone, entries }, { say: `${inWords(entries)}日历里已经恢复了。` }];
    });
  },
};
