import { fileById, filesIn, hasFolder } from '../cloud-drive/disk';
import type { Context } from '../context';
import { gone, sliceOf } from '../route';
import type { User } from '../store';

const MOST_AT_ONCE = 20;

export function cloudDriveRoutes({ route, drives, folders }: Context) {
  const folderIdOf = (user: User, id: unknown) => (id ? folders.own(user, Number(id)).id : null);
  const listed = (dir: unknown) => {
    const path = String(dir || '/');
    return hasFolder(path) ? filesIn(path) : gone('网盘里没有这个目录');
  };

  route('GET /learning/cloud-drive/baidu/status', ({ user }) => drives.statusOf(user));
  route('GET /learning/cloud-drive/baidu/authorize-url', ({ user, origin }) => ({
    authorize_url: `${origin}/netdisk/authorize?state=${drives.ask(user)}`,
    redirect_uri: `${origin}/netdisk/return`,
  }));
  route('POST /learning/cloud-drive/baidu/exchange-code', ({ user, body }) => {
    drives.connect(user, { code: String(body.code ?? ''), state: String(body.state ?? '') });
    return { success: true };
  });
  route('DELETE /learning/cloud-drive/baidu/binding', ({ user }) => {
    drives.disconnect(user);
    return drives.statusOf(user);
  });

  route('GET /learning/cloud-drive/baidu/list', ({ user, query }) => {
    drives.checkConnected(user);
    const { limit, offset } = sliceOf({ limit: query.limit, offset: query.start }, 200, 1000);
    const field =
      query.order === 'time' ? 'server_mtime' : query.order === 'size' ? 'size' : 'server_filename';
    const way = query.desc === '1' ? -1 : 1;
    const items = listed(query.dir)
      .map(({ entry }) => entry)
      .filter(({ is_dir }) => is_dir || query.folder_only !== 'true')
      .sort(
        (one, other) => Number(other.is_dir) - Number(one.is_dir) || (one[field] < other[field] ? -way : way),
      );
    return { items: items.slice(offset, offset + limit) };
  });
  route('POST /learning/cloud-drive/baidu/import-file', async ({ user, body }) => {
    drives.checkConnected(user);
    const file = fileById(Number(body.fs_id)) ?? gone('网盘里没有这个文件');
    const taken = await drives.take(user, file, folderIdOf(user, body.folder_id));
    return { success: !taken.error, ...taken };
  });
  route('POST /learning/cloud-drive/baidu/import-folder', async ({ user, body }) => {
    drives.checkConnected(user);
    const folder_id = folderIdOf(user, body.folder_id);
    const most = Math.min(Number(body.max_items) || MOST_AT_ONCE, MOST_AT_ONCE);
    const imported: object[] = [];
    const skipped: object[] = [];
    for (const file of listed(body.dir)) {
      const { error, ...taken } =
        imported.length < most
          ? await drives.take(user, file, folder_id)
          : { filename: file.entry.server_filename, error: `一次最多导入 ${most} 个` };
      if (error) skipped.push({ ...taken, reason: `${taken.filename}：${error}` });
      else imported.push({ ...taken, success: true });
    }
    return { imported, skipped };
  });
}
