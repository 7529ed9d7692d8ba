import { basename } from 'node:path';
import type { Context } from '../context';
import { pathOf } from '../files';
import type { Content, Folder } from '../library/records';
import { checkedDeck } from '../library/slides';
import { trialOf } from '../library/trial';
import { gone, refuse, sliceOf } from '../route';
import type { User } from '../store';
import { checkUpload, uploadLimitsOf } from '../upload-limits';

/** How many contents of a shared folder open before it is claimed. */
const TRIAL_CONTENTS = 2;
const SENT_IN: Content['source_type'][] = ['pdf', 'upload'];

export function libraryRoutes(context: Context) {
  folderRoutes(context);
  contentRoutes(context);
  sharedFolderRoutes(context);
}

/** A number that was sent as text; the library's root is no folder, or folder 0. */
const folderIdOf = (value: unknown) => Number(value) || null;

function titleOf(value: unknown) {
  const title = String(value ?? '').trim();
  return title || refuse(400, '标题不能为空');
}

const trimmed = (value: unknown) => String(value).trim();
/** What a change leaves out stays as it is. */
const given = <Value>(value: unknown, read: (value: unknown) => Value) =>
  value === undefined || value === null ? undefined : read(value);

function folderRoutes({ route, store, folders }: Context) {
  const shown = (folder: Folder) => folders.listed([folder])[0];

  route('GET /study/folders', ({ user, query }) => {
    const parent_id = query.all === 'true' ? undefined : folderIdOf(query.parent_id);
    const sub_type = query.sub_type ? String(query.sub_type) : undefined;
    return folders.listed(
      store.folders.where({ user_id: user.id, parent_id, sub_type, deleted_at: null }, { newest: true }),
    );
  });
  route('POST /study/folders', ({ user, body }) => {
    const parent_id = folderIdOf(body.parent_id);
    if (parent_id) folders.own(user, parent_id);
    return shown(
      folders.add(user, titleOf(body.title), {
        parent_id,
        description: String(body.description ?? '').trim(),
        sub_type: String(body.sub_type || 'normal'),
        icon: body.icon ? String(body.icon) : null,
        icon_bg: body.icon_bg ? String(body.icon_bg) : null,
      }),
    );
  });
  route('GET /study/folders/{folder_id}', ({ user, params }) => shown(folders.own(user, params.folder_id)));
  route('PUT /study/folders/{folder_id}', ({ user, params, query, body }) => {
    const { title, description, icon, icon_bg, is_pinned } = { ...query, ...body };
    return shown(
      folders.change(folders.own(user, params.folder_id), {
        title: given(title, titleOf),
        description: given(description, trimmed),
        icon: given(icon, trimmed),
        icon_bg: given(icon_bg, trimmed),
        is_pinned: given(is_pinned, (value) => String(value) === 'true'),
      }),
    );
  });
  route('DELETE /study/folders/{folder_id}', ({ user, params, query }) => {
    folders.remove(folders.own(user, params.folder_id), query.permanent === 'true');
    return { success: true };
  });
  route('POST /study/folders/{folder_id}/discover-visibility', ({ user, params, body }) =>
    shown(folders.setPublic(folders.own(user, params.folder_id), body.is_public === true)),
  );
}

function contentRoutes({ route, store, files, folders, contents, flashcards, cloze }: Context) {
  /** The folder that something is to be put into. */
  const target = (user: User, value: unknown) => {
    const id = folderIdOf(value);
    return id && folders.own(user, id).id;
  };
  const listed = (content: Content, origin: string) => contents.listed([content], origin)[0];

  route('GET /study/contents', ({ user, query, origin }) => {
    const inRoot = query.root_only === 'true' || query.folder_id === '0';
    const folder_id = inRoot ? null : (folderIdOf(query.folder_id) ?? undefined);
    const content_format = query.content_format || undefined;
    const source_type = (query.source_type || undefined) as Content['source_type'] | undefined;
    const fields = { user_id: user.id, folder_id, content_format, source_type, deleted_at: null };
    return contents.listed(store.contents.where(fields, { newest: true, ...sliceOf(query) }), origin);
  });
  route.open('GET /study/upload-limits-config', ({ user }) => uploadLimitsOf(user));
  /** Reading starts at once, so that it is mostly done when the content is opened. */
  const read = (content: Content) => {
    contents.pagesOf(content);
    return content;
  };
  route('POST /study/contents/upload', async ({ user, upload, origin }) => {
    const { file, fields } = await upload();
    checkUpload(user, { ...file, size: file.bytes.length });
    const folder_id = target(user, fields.folder_id);
    const kept = { ...file, path: files.keep(file.name, file.bytes) };
    return listed(
      read(contents.addFile({ user_id: user.id, folder_id }, kept, { title: fields.title })),
      origin,
    );
  });
  route('POST /study/contents/from-url', ({ user, body, origin }) => {
    const folder_id = target(user, body.folder_id);
    const path = pathOf(String(body.file_url));
    if (!path || !files.has(path)) refuse(400, '文件地址无效，请重新上传');
    const name = String(body.filename || basename(path));
    const sent = { name, type: String(body.content_type ?? ''), path };
    checkUpload(user, { ...sent, size: files.sizeOf(path) });
    return listed(
      read(contents.addFile({ user_id: user.id, folder_id }, sent, { title: String(body.title ?? '') })),
      origin,
    );
  });

  route('GET /study/contents/{content_id}', ({ user, params, origin }) =>
    contents.whole(contents.own(user, params.content_id), origin),
  );
  route('PUT /study/contents/{content_id}', ({ user, params, query, body, origin }) => {
    const { title, description, text_content, folder_id } = { ...query, ...body };
    const changed = contents.change(contents.own(user, params.content_id), {
      title: given(title, titleOf),
      description: given(description, trimmed),
      text: given(text_content, String),
      folder_id: given(folder_id, (value) => target(user, value)),
    });
    return listed(changed, origin);
  });
  route('DELETE /study/contents/{content_id}', ({ user, params, query }) => {
    const content = contents.own(user, params.content_id);
    if (query.permanent === 'true') contents.remove(content);
    else contents.bin(content);
    return { success: true };
  });
  route('GET /study/contents/{content_id}/derived', ({ user, params, origin }) => {
    const { id } = contents.own(user, params.content_id);
    const derived = store.contents.where({ source_content_id: id, deleted_at: null }, { newest: true });
    const texts = store.contentTexts.where({ content_id: derived.map((content) => content.id) });
    const textOf = new Map(texts.map(({ content_id, text }) => [content_id, text]));
    return contents
      .listed(derived, origin)
      .map((content) => ({ ...content, text_content: textOf.get(content.id) }));
  });
  route('PUT /study/contents/{content_id}/slides', ({ user, params, body }) => {
    const content = contents.own(user, params.content_id);
    if (content.content_format !== 'slides') refuse(400, '该内容不是幻灯片');
    contents.change(content, { text: JSON.stringify(checkedDeck(body)) });
    return { success: true };
  });
  route('GET /study/contents/{content_id}/flashcards', ({ user, params, origin }) => {
    const content = contents.own(user, params.content_id);
    return { content: listed(content, origin), ...flashcards.of(content) };
  });
  route('GET /study/contents/{content_id}/cloze', ({ user, params, origin }) => {
    const content = contents.own(user, params.content_id);
    return { content: listed(content, origin), items: cloze.of(content) };
  });

  route('GET /study/cloud/files', ({ user, query, origin }) => {
    const folder_id = query.include_in_folder === 'true' ? undefined : null;
    const source_type = (query.source_type || undefined) as Content['source_type'] | undefined;
    const fields = { user_id: user.id, folder_id, source_type, deleted_at: null };
    return contents.listed(store.contents.where(fields, { newest: true, ...sliceOf(query) }), origin);
  });
  route('GET /study/cloud/source-materials', ({ user, query, origin }) => {
    const fields = { user_id: user.id, source_type: SENT_IN, deleted_at: null };
    return contents.listed(store.contents.where(fields, { newest: true, ...sliceOf(query) }), origin);
  });
  route('GET /users/me/storage', ({ user }) => {
    const sizes = store.contents.where({ user_id: user.id }).map(({ file_size }) => file_size ?? 0);
    return {
      used_bytes: sizes.reduce((sum, size) => sum + size, 0),
      file_count: sizes.filter(Boolean).length,
    };
  });
}

function sharedFolderRoutes(context: Context) {
  const { route, store, folders, contents } = context;
  const inside = (folder: Folder) =>
    store.contents.where({ folder_id: folder.id, deleted_at: null }, { newest: true });

  route.open('GET /study/folders/by-share-token/{token}', ({ params, origin }) => {
    const folder = folders.byToken(params.token);
    const children = store.folders.where({ parent_id: folder.id, deleted_at: null }, { newest: true });
    const list = contents.listed(inside(folder), origin);
    return {
      folder: { title: folder.title, description: folder.description, fork_count: folder.fork_count },
      author: { nickname: store.users.get(folder.user_id)?.nickname },
      children: folders
        .listed(children)
        .map(({ id, title, contents_count }) => ({ id, title, contents_count })),
      contents: list.map(({ id, title, description, content_format, thumbnail_url }, place) => ({
        id,
        title,
        description,
        content_type: content_format,
        cover: thumbnail_url,
        unlocked: place < TRIAL_CONTENTS,
      })),
      contents_count: list.length,
      children_count: children.length,
      preview_unlocked_count: TRIAL_CONTENTS,
    };
  });
  route.open(
    'GET /study/folders/by-share-token/{token}/contents/{content_id}/preview',
    ({ params, origin }) => {
      const folder = folders.byToken(params.token);
      const list = inside(folder);
      const place = list.findIndex(({ id }) => id === params.content_id);
      const content = list[place] ?? gone('内容不存在或无权访问');
      if (place >= TRIAL_CONTENTS) refuse(403, '此内容需领取后查看');
      return trialOf(context, content, origin);
    },
  );
  route('POST /study/folders/by-share-token/{token}/fork', ({ user, params }) => {
    folders.claim(folders.byToken(params.token), user);
    return { success: true };
  });
}
