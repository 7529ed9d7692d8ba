import { knownTo } from '../../generation/known';
import { untold } from '../../making/known';
import { Refusal } from '../../refusal';
import type { Services } from '../services';
import { openSubjects } from '../subject';
import type { Skill, Turn } from '../turn';
import { wishOf } from '../wishes';

/** What is said around the topic. */
const AROUND =
  /总结|概括|归纳|梳理|提炼|整理|简单|帮我|请|给我|把|一下|划|列|讲讲|有哪些|知识点|考点|要点|重点|内容|资料|讲义|笔记|文档|[那这][份篇个组]|概括下|关于|[的下吧吗出，。？?！!《》「」“”\s]/g;
const MOST_LINES = 8;

/** Sums up one of the learner's documents, or what they all say on a topic. */
export function summing(context: Services): Skill {
  const { helpers } = context;
  const subjects = openSubjects(context);
  async function reply({ user, message }: Turn) {
    const topic = message.replace(AROUND, '');
    if (topic.length < 2) return [{ say: '想总结哪份资料或哪个知识点？告诉我它的名字。' }];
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
    const found = (await helpers.ask(user.id, 'sentencesOn', topic, known)).slice(0, MOST_LINES);
    if (!found.length) return [{ say: `${untold(topic)}，我就能照着它总结。` }];
    const lines = found.map(({ sentence, title }) => `- ${sentence}（《${title}》）`);
    return [{ say: [`关于「${topic}」，你的资料里有这些要点：`, lines.join('\n')].join('\n\n') }];
  }
  return {
    tool: 'search_material',
    isTalk: true,
    fits: (turn) => !turn.files.length && wishOf(turn) === 'sumUp',
    reply,
  };
}
