import { randomBytes } from 'node:crypto';
import { gone, refuse } from '../refusal';
import type { Store, User } from '../store';
import type { ShareLink } from './records';

/** Others open it at its path once it is public; until then it is its owner's alone. */
type Thing = { title: string; user_id: number; is_public: boolean; path: string };
type Kind = { name: string; find?: (store: Store, id: number) => Thing | undefined };

const ownContent: Kind['find'] = ({ contents }, id) => {
  const content = contents.first({ id, deleted_at: null });
  return content && { ...content, is_public: false, path: '' };
};

const KINDS = new Map(
  Object.entries<Kind>({
    folder: {
      name: '文件夹',
      find({ folders }, id) {
        const folder = folders.first({ id, deleted_at: null });
        return folder && { ...folder, path: `/folder/shared/${folder.share_token}` };
      },
    },
    pdf: { name: '资料', find: ownContent },
    question_study: { name: '逐题精读', find: ownContent },
    bank: {
      name: '题库',
      find({ banks }, id) {
        const bank = banks.get(id);
        return bank && { ...bank, path: `/question-bank/${id}` };
      },
    },
    course: {
      name: '课程',
      find({ courses }, id) {
        const course = courses.get(id);
        return course && { ...course, path: `/course/${id}` };
      },
    },
    node: {
      name: '小节',
      find({ courses, courseNodes }, id) {
        const node = courseNodes.get(id);
        const course = node && courses.get(node.course_id);
        return course && { ...course, title: node.title, path: `/course/node/${id}?courseId=${course.id}` };
      },
    },
    plan: { name: '学习计划' },
    channel: { name: '频道' },
  }),
);

export type Shares = ReturnType<typeof openShares>;

export function openShares(store: Store) {
  const { shareLinks, users } = store;
  return {
    /** Whoever shares the same thing again gets the same link. */
    linkTo(user: User, kind: string, target_id: number) {
      const { find } = KINDS.get(kind) ?? refuse(400, '暂不支持分享这类内容');
      const thing = find?.(store, target_id);
      if (find && thing?.user_id !== user.id && !thing?.is_public) gone('要分享的内容不存在');
      const link = { user_id: user.id, kind, target_id };
      return (
        shareLinks.first(link) ?? shareLinks.add({ ...link, code: randomBytes(6).toString('base64url') })
      );
    },

    byCode: (code: string) => shareLinks.first({ code }) ?? gone('分享不存在或已失效'),

    /** What the link stands for: where everybody can open it, or what there is to say of it. */
    opened({ user_id, kind, target_id }: ShareLink) {
      const { name = '', find } = KINDS.get(kind) ?? {};
      const by = `${users.get(user_id)?.nickname}分享的${name}`;
      if (!find) return { title: by, text: '打开翎学就能看到它。' };
      const thing = find(store, target_id) ?? gone('分享的内容已被删除');
      if (thing.is_public) return { path: thing.path };
      return { title: thing.title, text: `${by}。它还没有公开，目前只有主人能打开。` };
    },
  };
}
