import { knownTo, linesOn } from '../../generation/known';
import { untold } from '../../making/known';
import { topicIn } from '../../making/topic';
import { Refusal } from '../../refusal';
import type { Services } from '../services';
import { openSubjects } from '../subject';
import type { Skill, Turn } from '../turn';
import { wishOf } from '../wishes';

/** Sums up one of the learner's documents, or what they all say on a topic. */
export function summing(context: Services): Skill {
  const { helpers } = context;
  const subjects = openSubjects(context);
  async function reply({ user, message }: Turn) {
    const topic = topicIn(message);
    if (!topic) return [{ say: '想总结哪份资料或哪个知识点？告诉我它的名字。' }];
    const known = await knownTo(context, user, topic);
    const documents = known.filter(({ text, asked }) => text && !asked);
    const subject = subjects.of({ user, message, before: [] });
    const onSubject = subject ? subjects.ownOn(user, subject).map(({ title }) => title) : [];
    const named =
      documents.find(({ title }) => message.includes(title)) ??
      documents.find(({ title }) => title.startsWith(topic)) ??
      documents.find(({ title }) => onSubject.includes(title));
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
