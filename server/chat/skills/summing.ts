import { knownTo, linesOn } from '../../generation/known';
import { untold } from '../../making/known';
import { isAllOf, topicIn } from '../../making/topic';
import { Refusal } from '../../refusal';
import type { Services } from '../services';
import type { Skill, Turn } from '../turn';
import { wishOf } from '../wishes';

/** Sums up one of the learner's documents, or what they all say on a topic. */
export function summing(context: Services): Skill {
  const { helpers } = context;
  async function reply({ user, message }: Turn) {
    const topic = topicIn(message);
    if (!topic) return [{ say: '想总结哪份资料或哪个知识点？告诉我它的名字。' }];
    const known = await knownTo(context, user, topic);
    const named = known.find(
      ({ title, text, asked }) => text && !asked && (message.includes(title) || isAllOf(topic, title)),
    );
    if (named)
      try {
        return [{ say: await helpers.ask(user.id, 'makeSummary', named.title, [named.text], 1) }];
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
      }
    const lines = await linesOn(context, user, topic);
    if (!lines.length) return [{ say: `${untold(topic)}，我就能照着它总结。` }];
    const list = lines.map((line) => `- ${line}`).join('\n');
    return [{ say: `关于「${topic}」，你的资料里有这些要点：\n\n${list}` }];
  }
  return {
    tool: 'search_material',
    isTalk: true,
    fits: (turn) => !turn.files.length && wishOf(turn) === 'sumUp',
    reply,
  };
}
