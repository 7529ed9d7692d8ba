/*
 * Answers a wish to remove something: a title found whole in the message leads to a confirm card,
 * anything else to a question with up to five titles. Nothing is removed here; the card only
 * carries the content_id.
 */
import type { Services } from '../services';
import { openSubjects } from '../subject';
import type { Skill, Turn } from '../turn';
import { wishOf } from '../wishes';

/** Takes material out of the library, once the learner has said yes. */
export function tidying(context: Services): Skill {
  const { store } = context;
  const subjects = openSubjects(context);
  async function reply({ user, message }: Turn) {
    const own = store.contents.where({ user_id: user.id, deleted_at: null }, { newest: true });
    // An empty title is part of every message and a single character matches by chance, so neither
    // counts.
    const named = own.find(({ title }) => title.length > 1 && message.includes(title));
    if (named) {
      const question = `要把「${named.title}」移到回收站吗？`;
      const data = { question, confirmText: '移到回收站', cancelText: '保留', content_id: named.id };
      const say = `找到了「${named.title}」。移到回收站后不再显示；想找回，请联系客服。`;
      return [{ say }, { card: 'confirm', data }];
    }
    const subject = subjects.of({ user, message, before: [] });
    const meant = subject ? await subjects.textsOn(user, subject.name, subject.words) : [];
    // Without texts on the subject, the user's own undeleted titles are suggested instead.
    const all = meant.length ? meant : own.map(({ title }) => title);
    const titles = all.slice(0, 5).map((title) => `- ${title}`);
    return [{ say: ['想删除哪一份？告诉我完整的名字，比如：', titles.join('\n')].join('\n\n') }];
  }
  return {
    tool: 'remove_material',
    fits: (turn) => wishOf(turn) === 'remove',
    reply,
  };
}
