/*
 * Connects a user's network disk, lists its directories and copies files from it into the library.
 * To connect, the user is sent to an address carrying a state from drives.ask, and the code that
 * comes back is handed in with a state to drives.connect. Listing and importing check the
 * connection before they look at the disk. Both kinds of import go through drives.take, which
 * reports a failed file in its error field.
 */
import type {
  BaiduBindingStatus,
  BaiduFileEntry,
  DriveAuthorisation,
  ImportedFile,
  ImportedFolder,
} from '@/lib/api/cloud-drive';
import { fileById, filesIn, hasFolder } from '../cloud-drive/disk';
import type { Context } from '../context';
import { gone } from '../refusal';
import type { Sent } from '../sent';
import type { User } from '../store';

const MOST_AT_ONCE = 20;
/**
 * Translates the names used in requests into the fields of a file entry by which the listing
 * sorts.
 */
const ORDERS = { name: 'server_filename', time: 'server_mtime', size: 'size' } as const;

export function cloudDriveRoutes({ route, drives, folders }: Context) {
  /** The folder of the library that something is to be put into. */
  const target = (user: User, body: Sent) => {
    const id = body.id('folder_id');
    // No folder, or an id of 0, gives null. A folder that is named must be the user's own.
    return id ? folders.own(user, id).id : null;
  };
  // A missing path means the root. An unknown directory is refused, so it can't be mistaken for an
  // empty one.
  const listed = (path = '/') => (hasFolder(path) ? filesIn(path) : gone('网盘里没有这个目录'));

  route('GET /learning/cloud-drive/baidu/status')<BaiduBindingStatus>(({ user }) => drives.statusOf(user));
  route('GET /learning/cloud-drive/baidu/authorize-url')<DriveAuthorisation>(({ user, origin }) => ({
    authorize_url: `${origin}/netdisk/authorize?state=${drives.ask(user)}`,
    redirect_uri: `${origin}/netdisk/return`,
  }));
  route('POST /learning/cloud-drive/baidu/exchange-code')(({ user, body }) => {
    drives.connect(user, { code: body.text('code') ?? '', state: body.text('state') ?? '' });
    return { success: true };
  });
  route('DELETE /learning/cloud-drive/baidu/binding')<BaiduBindingStatus>(({ user }) => {
    drives.disconnect(user);
    return drives.statusOf(user);
  });

  route('GET /learning/cloud-drive/baidu/list')<{ items: BaiduFileEntry[] }>(({ user, query }) => {
    drives.checkConnected(user);
    // The start parameter replaces the offset from slice, which works because it is written after
    // the spread.
    const { limit, offset } = { ...query.slice(200, 1000), offset: query.count('start') ?? 0 };
    const field = ORDERS[query.choice('order', ['name', 'time', 'size']) ?? 'name'];
    // The direction comes as a number: 1 turns the order round, 0 or nothing leaves it ascending.
    const way = query.count('desc') ? -1 : 1;
    // The map makes a new array, so sorting in place doesn't reorder the list from filesIn.
    // Directories stay on top in both directions, since the direction touches only the second
    // comparison: a before b gives -1 ascending and 1 descending.
    const items = listed(query.typed('dir'))
      .map(({ entry }) => entry)
      .filter(({ is_dir }) => is_dir || !query.flag('folder_only'))
      .sort(
        (one, other) => Number(other.is_dir) - Number(one.is_dir) || (one[field] < other[field] ? -way : way),
      );
    return { items: items.slice(offset, offset + limit) };
  });
  route('POST /learning/cloud-drive/baidu/import-file')<ImportedFile>(async ({ user, body }) => {
    drives.checkConnected(user);
    const file = fileById(body.id('fs_id') ?? 0) ?? gone('网盘里没有这个文件');
    // The folder is resolved before take is called, so a wrong folder_id stops the request before
    // anything is copied.
    const taken = await drives.take(user, file, target(user, body));
    return { success: !taken.error, ...taken };
  });
  route('POST /learning/cloud-drive/baidu/import-folder')<ImportedFolder>(async ({ user, body }) => {
    drives.checkConnected(user);
    const folder_id = target(user, body);
    // A max_items of 0 counts as not given and becomes 20.
    const most = body.count('max_items', MOST_AT_ONCE) || MOST_AT_ONCE;
    const imported: ImportedFolder['imported'] = [];
    const skipped: ImportedFolder['skipped'] = [];
    // Files are taken one after another, so the length of imported is up to date at each step.
    // Failures use up no place: with a limit of 2, if A works, B fails and C works, then B is
    // skipped with its own error and D because of the limit.
    for (const file of listed(body.typed('dir'))) {
      const { filename, error } =
        imported.length < most
          ? await drives.take(user, file, folder_id)
          : { filename: file.entry.server_filename, error: `一次最多导入 ${most} 个` };
      if (error) skipped.push({ reason: `${filename}：${error}` });
      else imported.push({ success: true });
    }
    return { imported, skipped };
  });
}
