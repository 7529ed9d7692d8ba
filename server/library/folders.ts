import { randomBytes } from 'node:crypto';
import type { StudyFolder } from '@/lib/api/library';
import { toldApart } from '@/lib/text';
import { dayText } from '../china-time';
import { later, now } from '../clock';
import { inMoments } from '../pieces';
import { gone, refuse } from '../refusal';
import { type Shown, without } from '../shown';
import type { Store, User } from '../store';
import { openTurns } from '../turns';
import type { Contents } from './contents';
import type { Folder } from './records';

type Described = Partial<Pick<Folder, 'title' | 'description' | 'icon' | 'icon_bg' | 'is_pinned'>>;

/** Whose a copy is that isn't whole yet. */
const NOBODY = -1;

/** What a copy doesn't take over. */
const UNSHARED = {
  is_pinned: false,
  is_public: false,
  share_token: null,
  fork_count: 0,
  for_newcomers: false,
};

export type Folders = ReturnType<typeof openFolders>;

export function openFolders({ folders, contents, banks, shareLinks, together }: Store, library: Contents) {
  const claims = openTurns(1, 1);

  /** The folder and all folders inside it, the outermost first. */
  function treeOf(folder: Folder, { withBinned = false } = {}) {
    const tree = [folder];
    const deleted_at = withBinned ? undefined : null;
    for (let level = tree; level.length; tree.push(...level))
      level = folders.where({ parent_id: level.map(({ id }) => id), deleted_at });
    return tree;
  }

  const inside = (tree: Folder[], withBinned = false) =>
    contents.where({ folder_id: tree.map(({ id }) => id), deleted_at: withBinned ? undefined : null });

  /** Everything inside goes the same way: to the recycle bin, or for good. */
  const remove = (folder: Folder, forGood: boolean) =>
    together(() => {
      const tree = treeOf(folder, { withBinned: forGood });
      const held = inside(tree, forGood);
      // By its time is told what went together.
      const deleted_at = now();
      if (forGood) library.remove(held);
      else for (const content of held) library.bin(content, deleted_at);
      for (const { id } of tree) forGood ? folders.remove(id) : folders.change(id, { deleted_at });
    });

  /**
   * A copy of the whole tree, or `unpacked` of what its outermost folder holds; what either side changes later
   * leaves the other alone. It is made a content at a time, and nobody's until it is whole.
   */
  function* copyTree(outermost: Folder, user: User, { unpacked = false } = {}) {
    const tree = treeOf(outermost);
    const folderCopies = new Map<number | null, number>();
    for (const { id, parent_id, ...folder } of unpacked ? tree.slice(1) : tree) {
      const copy = folders.add({
        ...folder,
        ...UNSHARED,
        forked_from_id: id === outermost.id ? id : null,
        user_id: NOBODY,
        parent_id: folderCopies.get(parent_id) ?? null,
        created_at: now(),
      });
      folderCopies.set(id, copy.id);
    }
    // Whatever was made from a content came after it, so that its source is already copied.
    const contentCopies = new Map<number | null, number>();
    for (const { id } of inside(tree)) {
      // It may have been deleted since.
      const content = contents.first({ id, deleted_at: null });
      if (!content) continue;
      const copy = library.copy(content, {
        user_id: NOBODY,
        folder_id: folderCopies.get(content.folder_id) ?? null,
        source_content_id: contentCopies.get(content.source_content_id) ?? null,
      });
      contentCopies.set(id, copy.id);
      yield;
    }
    const user_id = user.id;
    for (const id of folderCopies.values()) folders.change(id, { user_id });
    for (const id of contentCopies.values()) contents.change(id, { user_id });
    for (const { id } of banks.where({ content_id: [...contentCopies.values()] }))
      banks.change(id, { user_id });
  }

  /** Whoever has the code of a poster that its owner made sees a folder that isn't public, too. */
  function handedOn(code: string) {
    const link = shareLinks.first({ code, kind: 'folder' });
    return link && folders.first({ id: link.target_id, user_id: link.user_id, deleted_at: null });
  }

  const postersOf = ({ id, user_id }: Folder) => ({ user_id, kind: 'folder', target_id: id });

  return {
    own(user: User, id: number) {
      const folder = folders.get(id);
      return folder?.user_id === user.id && !folder.deleted_at ? folder : gone('文件夹不存在或无权访问');
    },

    byToken: (token: string) =>
      folders.first({ share_token: token, is_public: true, deleted_at: null }) ??
      handedOn(token) ??
      gone('分享已失效或不存在'),

    /** What everybody may take, by its outermost folder; one that is still empty has nothing to offer. */
    market() {
      const open = folders.where({ is_public: true, parent_id: null, deleted_at: null });
      const ids = open.map(({ id }) => id);
      const filled = contents.countBy('folder_id', { folder_id: ids, deleted_at: null });
      const parents = folders.countBy('parent_id', { parent_id: ids, deleted_at: null });
      return open.filter(({ id }) => filled.has(id) || parents.has(id));
    },

    freeTitle: ({ id: user_id }: User, parent_id: number | null, title: string) =>
      toldApart(title, folders.where({ user_id, parent_id, deleted_at: null })),

    add: (user: User, title: string, more: Partial<Folder> = {}) =>
      folders.add({ ...more, user_id: user.id, title }),

    change: (folder: Folder, fields: Described) => folders.change(folder.id, fields) ?? folder,

    /**
     * Each time a folder becomes public it gets a token of its own. Making it private ends that and all its posters,
     * also those of one that never was public.
     */
    setPublic(folder: Folder, is_public: boolean) {
      if (is_public && folder.sub_type !== 'normal') refuse(400, '该类型文件夹不支持在学习广场公开');
      if (is_public && folder.is_public) return folder;
      const taken = inside(treeOf(folder)).find(({ author_id }) => author_id && author_id !== folder.user_id);
      if (is_public && taken)
        refuse(
          409,
          `「${taken.title}」是别人的资料，不能以你的名义公开。请把自己的资料放进一个新文件夹再公开`,
        );
      const share_token = is_public ? randomBytes(8).toString('hex') : null;
      return together(() => {
        if (!is_public) shareLinks.removeWhere(postersOf(folder));
        return folders.change(folder.id, { is_public, share_token }) ?? folder;
      });
    },

    remove,

    /** It is the learner's own, or they have taken it. */
    isTaken: (shared: Folder, user: User | null) =>
      shared.user_id === user?.id ||
      Boolean(user && folders.first({ user_id: user.id, forked_from_id: shared.id, deleted_at: null })),
    /** Answers whether the learner has it only now. Whoever deleted their copy gets another, and counts no more. */
    claim: (shared: Folder, user: User) =>
      claims.inTurn(user.id, async () => {
        // What a failure or a sudden end has left of an earlier one.
        for (const left of folders.where({ user_id: NOBODY, parent_id: null })) remove(left, true);
        const earlier = folders.where({ user_id: user.id, forked_from_id: shared.id });
        if (shared.user_id === user.id || earlier.some(({ deleted_at }) => !deleted_at)) return false;
        await inMoments(copyTree(shared, user), together);
        const { fork_count = 0 } = folders.get(shared.id) ?? {};
        if (!earlier.length) folders.change(shared.id, { fork_count: fork_count + 1 });
        return true;
      }),

    /** Every library begins with what lies in the folders for newcomers. */
    giveStarters(user: User) {
      for (const starters of folders.where({ for_newcomers: true, deleted_at: null }))
        Array.from(copyTree(starters, user, { unpacked: true }));
    },

    shown(folder: Folder) {
      const tree = treeOf(folder);
      const folder_id = tree.map(({ id }) => id);
      const newest = contents.where({ folder_id, deleted_at: null }, { newest: true, limit: 1 });
      const children = tree.filter(({ parent_id }) => parent_id === folder.id);
      return {
        ...itemOf(folder, contents.count({ folder_id: folder.id, deleted_at: null }), children.length),
        // Its own page says when it was last added to, also in the folders inside it.
        formatted_date: dayText([...tree, ...newest].map(({ created_at }) => created_at).reduce(later)),
        is_handed_on: shareLinks.count(postersOf(folder)) > 0,
      };
    },
    listed(list: Folder[]) {
      const ids = list.map(({ id }) => id);
      const inside = contents.countBy('folder_id', { folder_id: ids, deleted_at: null });
      const children = folders.countBy('parent_id', { parent_id: ids, deleted_at: null });
      return list.map((folder) => itemOf(folder, inside.get(folder.id), children.get(folder.id)));
    },
  };
}

const itemOf = (folder: Folder, contents_count = 0, children_count = 0): Shown<StudyFolder> => ({
  ...without(folder, 'user_id', 'deleted_at', 'forked_from_id', 'for_newcomers'),
  contents_count,
  children_count,
  formatted_date: dayText(folder.created_at),
});
