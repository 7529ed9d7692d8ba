import type { Services } from '../services';
import type { Skill, Turn } from '../turn';

const REMOVES =
  /^(?!.*(?:怎么|如何|哪里|能.*吗|(?:计划|课程|安排|日程)(?:$|.{0,3}删))).*(?:删[除掉了]|移除|清理)/s;

/** Takes material out of the library, once the learner has said yes. */
export function tidying({ store }: Services): Skill {
  function reply({ user, message }: Turn) {
    const own = store.contents.where({ user_id: user.id, deleted_at: null }, { newest: true });
    const named = own.find(({ title }) => title.length > 1 && message.includes(title));
    if (named)
      return [
        { say: `找到了「${named.title}」。移到回收站后不再显示；想找回，请联系客服。` },
        {
          card: 'confirm',
          data: {
            question: `要把「${named.title}」移到回收站吗？`,
            confirmText: '移到回收站',
            cancelText: '保留',
            content_id: named.id,
          },
        },
      ];
    const titles = own.slice(0, 5).map(({ title }) => `- ${title}`);
    return [{ say: ['想删除哪一份？告诉我完整的名字。最近的有：', titles.join('\n')].join('\n\n') }];
  }
  return { tool: 'remove_material', fits: ({ message }) => REMOVES.test(message), reply };
}
