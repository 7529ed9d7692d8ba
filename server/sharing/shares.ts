import { randomBytes } from 'node:crypto';
import { isGuideCourse } from '@/lib/courses/types';
import { grouped } from '@/lib/grouped';
import { linkTo, type Screen } from '@/lib/screens';
import { gone, refuse } from '../refusal';
import type { Store, User } from '../store';
import type { ShareLink } from './records';

/** Others open it at its path once it is public, and its owner at any time. */
type Thing = { title: string; user_id: number; is_public: boolean; path: string; ownPath?: string };
type Kind = {
  name: string;
  find: (store: Store, id: number) => Thing | undefined;
  /** Whoever has the code that its owner made opens it there, public or not. */
  handedOn?: (store: Store, link: ShareLink, user: User | null) => string;
  /** Whom its owner's code has let in; they pass on the same one. */
  isGuest?: (store: Store, user: User, id: number) => boolean;
  /** Whoever has the code reads it, public or not. */
  isFile?: boolean;
  read?: (store: Store, id: number) => string;
};

const contentAt =
  (screen: Screen, name: string): Kind['find'] =>
  ({ contents }, id) => {
    const content = contents.first({ id, deleted_at: null });
    return content && { ...content, is_public: false, path: linkTo(screen, { [name]: id }) };
  };

/** The weeks of a plan with what there is to do in each. */
function planInWords({ planTasks }: Store, plan_id: number) {
  const weeks = grouped(planTasks.where({ plan_id }, { by: 'week_no' }), ({ week_no }) => week_no);
  return [...weeks]
    .flatMap(([week, tasks]) => [`## 第 ${week} 周`, tasks.map(({ title }) => `- ${title}`).join('\n')])
    .join('\n\n');
}

const HOME = linkTo('/(tabs)/preview');

/** A copy is its learner's alone: what they hand on is the course that it was made from. */
function courseHandedOn({ courses }: Store, id: number) {
  const own = courses.get(id);
  const course = own?.forked_from_id ? courses.get(own.forked_from_id) : own;
  // Everybody has the guide, which stands on their home page.
  if (course && isGuideCourse(course)) return { ...course, is_public: true, path: HOME };
  return course && { ...course, path: linkTo('/course/[id]', { id: course.id }) };
}

const KINDS = new Map(
  Object.entries<Kind>({
    folder: {
      name: '文件夹',
      handedOn: (_, { code }) => linkTo('/folder/shared/[token]', { token: code }),
      find({ folders }, id) {
        const folder = folders.first({ id, deleted_at: null });
        return (
          folder && {
            ...folder,
            path: linkTo('/folder/shared/[token]', { token: folder.share_token ?? '' }),
            ownPath: linkTo('/folder/[id]', { id }),
          }
        );
      },
    },
    pdf: { name: '资料', isFile: true, find: contentAt('/pdf/pdf-preview', 'sourceId') },
    question_study: {
      name: '逐题精读',
      isFile: true,
      find: contentAt('/question-study/content', 'contentId'),
    },
    bank: {
      name: '题库',
      handedOn({ bankGuests }, { target_id }, user) {
        // Practice keeps answers, which need somebody whose they are.
        if (!user) refuse(401, '请先登录');
        const guest = { user_id: user.id, bank_id: target_id };
        if (!bankGuests.first(guest)) bankGuests.add(guest);
        return linkTo('/question-bank/[id]', { id: target_id });
      },
      isGuest: ({ bankGuests }, { id: user_id }, bank_id) => bankGuests.count({ user_id, bank_id }) > 0,
      find({ banks }, id) {
        const bank = banks.get(id);
        return bank && { ...bank, path: linkTo('/question-bank/[id]', { id }) };
      },
    },
    course: { name: '课程', find: courseHandedOn },
    node: {
      name: '小节',
      find(store, id) {
        const node = store.courseNodes.get(id);
        const course = node && courseHandedOn(store, node.course_id);
        if (!course) return;
        const isItsOwn = node.course_id === course.id;
        const path = isItsOwn ? linkTo('/course/node/[id]', { id, courseId: course.id }) : course.path;
        return { ...course, title: node.title, path };
      },
    },
    plan: {
      name: '学习计划',
      find({ plans }, id) {
        const plan = plans.get(id);
        return plan && { ...plan, is_public: false, path: linkTo('/study-plan-board/[id]', { id }) };
      },
      read: planInWords,
    },
    channel: {
      name: '频道',
      find({ channels }, id) {
        const channel = channels.get(id);
        return channel && { ...channel, path: linkTo('/channel/[id]', { id }) };
      },
    },
  }),
);

export type Shares = ReturnType<typeof openShares>;

export function openShares(store: Store) {
  const { shareLinks, users } = store;
  return {
    /** Whoever shares the same thing again gets the same link. */
    linkTo(user: User, kind: string, target_id: number) {
      const { find, isGuest } = KINDS.get(kind) ?? refuse(400, '暂不支持分享这类内容');
      const thing = find(store, target_id) ?? gone('要分享的内容不存在');
      const isOpen = thing.user_id === user.id || thing.is_public;
      if (!isOpen && !isGuest?.(store, user, target_id)) gone('要分享的内容不存在');
      const link = { user_id: isOpen ? user.id : thing.user_id, kind, target_id };
      return (
        shareLinks.first(link) ?? shareLinks.add({ ...link, code: randomBytes(6).toString('base64url') })
      );
    },

    byCode: (code: string) => shareLinks.first({ code }) ?? gone('分享不存在或已失效'),

    /** What the link stands for, and where this person can open it; a file is also given, to be read. */
    opened(link: ShareLink, user: User | null) {
      const { user_id, kind, target_id } = link;
      const { name, find, handedOn, isFile, read } = KINDS.get(kind) ?? gone('分享不存在或已失效');
      const text = `${users.get(user_id)?.nickname}分享的${name}`;
      const { title, ...thing } = find(store, target_id) ?? gone('分享的内容已被删除');
      if (thing.user_id === user?.id) return { title, text, path: thing.ownPath ?? thing.path };
      if (thing.is_public) return { title, text, path: thing.path };
      if (handedOn && thing.user_id === user_id) return { title, text, path: handedOn(store, link, user) };
      if (isFile) return { title, text, content: store.contents.get(target_id) };
      if (read) return { title, text, words: read(store, target_id) };
      return { title, text: `${text}。它还没有公开，目前只有主人能打开。` };
    },
  };
}
