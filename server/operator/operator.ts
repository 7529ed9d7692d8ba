import { statusOf } from '@/lib/requests/board';
import { linkTo } from '@/lib/screens';
import { clip } from '@/lib/text';
import { now } from '../clock';
import { gone, refuse } from '../refusal';
import type { BoardRequest } from '../requests/records';
import type { Store } from '../store';
import type { Release } from '../support/records';

/** What the makers of the app do with what learners send them. Whoever is concerned gets a notice that leads there. */
export function openOperator(store: Store) {
  const { feedback, requests, notifications, news, releases, users, folders, contents, together } = store;
  const notify = (user_id: number | null, title: string, body: string, link: string) =>
    user_id && notifications.add({ user_id, type: 'system', title, body: clip(body, 120, '…'), link });
  function decide(id: number, decided: Partial<BoardRequest>) {
    const { user_id, title } = requests.change(id, decided) ?? gone('没有这条需求');
    return (head: string, body = `「${title}」`) =>
      notify(user_id, head, body, linkTo('/my/platform-request/[id]', { id }));
  }
  function binned(phone: string) {
    const { id: user_id } = users.first({ phone }) ?? gone('没有这个手机号');
    return [
      ...folders.where({ user_id }).map((one) => ({ ...one, isFolder: true, place: one.parent_id })),
      ...contents.where({ user_id }).map((one) => ({ ...one, isFolder: false, place: one.folder_id })),
    ]
      .filter(({ deleted_at }) => deleted_at)
      .sort((one, other) => String(other.deleted_at).localeCompare(String(one.deleted_at)));
  }

  return {
    /** Feedback without an answer, and requests that wait for the board. */
    waiting: () => ({
      feedback: feedback.where({ status: 'pending' }),
      requests: requests.where({ is_public: true, review: 'pending' }),
    }),
    answer: (id: number, official_reply: string) =>
      together(() => {
        const { user_id } = feedback.get(id) ?? gone('没有这条反馈');
        feedback.change(id, { status: 'replied', official_reply, replied_at: now() });
        notify(user_id, '你的反馈有了官方回复', official_reply, linkTo('/my/feedback/[id]', { id }));
      }),
    review: (id: number, review: 'approved' | 'rejected', review_note = '') =>
      together(() => {
        if (requests.get(id)?.is_public === false) refuse(409, '这条需求仅提交者可见，不需要审核');
        const tell = decide(id, { review, review_note });
        if (review === 'approved') tell('需求已通过审核，已出现在需求广场');
        else tell('需求没有通过审核', review_note || undefined);
      }),
    setStatus: (id: number, status: BoardRequest['status']) =>
      together(() => decide(id, { status })(`需求进展：${statusOf({ status }).label}`)),
    /** What somebody has put into the recycle bin, the latest first. */
    binned,
    /** Gives back what was binned under this title, with all that went with it. */
    giveBack: (phone: string, title: string) =>
      together(() => {
        const all = binned(phone);
        const found = all.find((one) => one.title === title) ?? gone(`回收站里没有「${title}」`);
        const back = all.filter(({ deleted_at }) => deleted_at === found.deleted_at);
        for (const { id, isFolder } of back)
          isFolder ? folders.change(id, { deleted_at: null }) : contents.change(id, { deleted_at: null });
        // What lay in a folder that stays away would be out of sight.
        for (const { id, isFolder, place } of back)
          if (place && folders.get(place)?.deleted_at !== null)
            isFolder ? folders.change(id, { parent_id: null }) : contents.change(id, { folder_id: null });
        return back.length;
      }),
    /** A line among what has changed in the app, where everybody finds it. */
    release: (entry_type: Release['entry_type'], title: string, body: string) =>
      releases.add({ entry_type, title, body, version_tag: '', bullets: [], published_at: now() }),
    /** An article in Markdown, of which everybody is told. */
    publish: (title: string, content: string) =>
      together(() => {
        const first = content.split('\n').find((line) => line.trim() && !line.startsWith('#')) ?? '';
        const summary = first
          .replace(/\[([^\]]*)\]\([^)]*\)/g, '$1')
          .replace(/[*_`>]/g, '')
          .trim();
        const about = { title, content, summary, category: '公告', author_name: '翎学编辑部' };
        const { id } = news.add({ ...about, content_format: 'markdown' });
        for (const user of users.where({}))
          notify(user.id, `新文章：${title}`, summary, linkTo('/news/[id]', { id }));
        return id;
      }),
  };
}
