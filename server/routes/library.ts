import { basename } from 'node:path';
import type { Context } from '../context';
import { pathOf } from '../files';
import type { Content, Folder } from '../library/records';
import { checkedDeck } from '../library/slides';
import { trialOf } from '../library/trial';
import { gone, type Query, refuse, sliceOf } from '../route';
import type { User } from '../store';
import { checkUpload, uploadLimitsOf } from '../upload-limits';

/** How many contents of a shared folder open before it is claimed. */
const TRIAL_CONTENTS = 2;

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
  value === undefined ? undefined : read(value);

function folderRoutes({ route, store, folders }: Context) {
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
    return folders.shown(
      folders.add(user, titleOf(body.title), {
        parent_id,
        description: String(body.description ?? '').trim(),
        sub_type: String(body.sub_type || 'normal'),
        icon: body.icon ? String(body.icon) : null,
        icon_bg: body.icon_bg ? String(body.icon_bg) : null,
      }),
    );
  });
  route('GET /study/folders/{folder_id}', ({ user, params }) =>
    folders.shown(folders.own(user, params.folder_id)),
  );
  route('PUT /study/folders/{folder_id}', ({ user, params, query }) =>
    folders.shown(
      folders.change(folders.own(user, params.folder_id), {
        title: given(query.title, titleOf),
        description: given(query.description, trimmed),
        icon: given(query.icon, trimmed),
        icon_bg: given(query.icon_bg, trimmed),
        is_pinned: given(query.is_pinned, (value) => value === 'true'),
      }),
    ),
  );
  route('DELETE /study/folders/{folder_id}', ({ user, params, query }) => {
    folders.remove(folders.own(user, params.folder_id), query.permanent === 'true');
    return { success: true };
  });
  route('POST /study/folders/{folder_id}/discover-visibility', ({ user, params, body }) =>
    folders.shown(folders.setPublic(folders.own(user, params.folder_id), body.is_public === true)),
  );
}

const kindOf = ({ content_format, source_type }: Query) => ({
  content_format: content_format || undefined,
  source_type: source_type || undefined,
});

function contentRoutes(context: Context) {
  const { route, store, files, folders, contents, flashcards, cloze } = context;
  type Wanted = Parameters<typeof store.contents.where>[0];
  const page = (fields: Wanted, { query, origin }: { query: Query; origin: string }) =>
    contents.listed(
      store.contents.where(
        { ...fields, node_id: null, deleted_at: null },
        { newest: true, ...sliceOf(query) },
      ),
      origin,
    );

  /** The folder that something is to be put into. */
  const target = (user: User, value: unknown) => {
    const id = folderIdOf(value);
    return id && folders.own(user, id).id;
  };

  route('GET /study/contents', ({ user, query, origin }) => {
    const inRoot = query.root_only === 'true' || query.folder_id === '0';
    const folder_id = inRoot ? null : (folderIdOf(query.folder_id) ?? undefined);
    return page({ user_id: user.id, folder_id, ...kindOf(query) }, { query, origin });
  });
  route('GET /study/cloud/files', ({ user, query, origin }) => {
    const folder_id = query.include_in_folder === 'true' ? undefined : null;
    return page({ user_id: user.id, folder_id, ...kindOf(query) }, { query, origin });
  });
  route('GET /study/cloud/source-materials', ({ user, query, origin }) =>
    page({ user_id: user.id, source_type: ['pdf', 'upload'] }, { query, origin }),
  );
  route('GET /users/me/storage', ({ user }) => {
    const sizes = store.contents.where({ user_id: user.id }).map(({ file_size }) => file_size ?? 0);
    return {
      used_bytes: sizes.reduce((sum, size) => sum + size, 0),
      file_count: sizes.filter(Boolean).length,
    };
  });

  route.open('GET /study/upload-limits-config', ({ user }) => uploadLimitsOf(user));
  route('POST /study/contents/upload', async ({ user, upload, origin }) => {
    const { file, fields } = await upload();
    checkUpload(user, { ...file, size: file.bytes.length });
    const place = { user_id: user.id, folder_id: target(user, fields.folder_id) };
    const path = files.keep(file.name, file.bytes, file.type);
    return contents.shown(await contents.addFile(place, { ...file, path }, { title: fields.title }), origin);
  });
  route('POST /study/contents/from-url', async ({ user, body, origin }) => {
    const path = pathOf(String(body.file_url));
    if (!path || !store.sentFiles.first({ file: path, user_id: user.id }))
      refuse(400, '文件地址无效，请重新上传');
    const file = {
      path,
      name: String(body.filename || basename(path)),
      type: String(body.content_type ?? ''),
    };
    checkUpload(user, { ...file, size: files.sizeOf(path) });
    const place = { user_id: user.id, folder_id: target(user, body.folder_id) };
    return contents.shown(await contents.addFile(place, file, { title: String(body.title ?? '') }), origin);
  });

  route('GET /study/contents/{content_id}', ({ user, params, origin }) =>
    contents.whole(contents.own(user, params.content_id), origin),
  );
  route('PUT /study/contents/{content_id}', ({ user, params, query, origin }) => {
    const changed = contents.change(contents.own(user, params.content_id), {
      title: given(query.title, titleOf),
      description: given(query.description, trimmed),
      text: given(query.text_content, String),
      folder_id: given(query.folder_id, (value) => target(user, value)),
    });
    return contents.shown(changed, origin);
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
    return contents
      .listed(derived, origin)
      .map((item, place) => ({ ...item, text_content: contents.textOf(derived[place] as Content) }));
  });

  route('PUT /study/contents/{content_id}/slides', ({ user, params, body }) => {
    const content = contents.own(user, params.content_id);
    if (content.content_format !== 'slides') refuse(400, '该内容不是幻灯片');
    contents.change(content, { text: JSON.stringify(checkedDeck(body)) });
    return { success: true };
  });
  route('GET /study/contents/{content_id}/flashcards', ({ user, params, origin }) => {
    const content = contents.own(user, params.content_id);
    return { content: contents.shown(content, origin), ...flashcards.of(content) };
  });
  route('GET /study/contents/{content_id}/cloze', ({ user, params, origin }) => {
    const content = contents.own(user, params.content_id);
    return { content: contents.shown(content, origin), items: cloze.of(content) };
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
    const isOpen = (place: number) => place < TRIAL_CONTENTS;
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
        // Whoever knows the address of a picture could open the file itself.
        cover: isOpen(place) ? thumbnail_url : null,
        unlocked: isOpen(place),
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
