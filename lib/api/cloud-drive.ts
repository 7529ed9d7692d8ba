/*
 * Connects the learner's Baidu drive and brings files from it into the app. The calls follow an
 * order: the status tells whether the drive is linked, the authorize address leads to a code, and
 * exchanging that code comes before listing and importing. A listing's `fs_id` names a single file
 * to import, whereas a folder is named by its `dir`.
 */
import { call, rows } from './call';
import { list, record } from './complete';

export type BaiduBindingStatus = {
  /** The server can reach the drive at all. */
  configured: boolean;
  authorized: boolean;
  needs_reauth?: boolean;
  baidu_username?: string | null;
};
export type BaiduFileEntry = {
  fs_id: number;
  server_filename: string;
  is_dir: boolean;
  size?: number;
  /** In Unix seconds. */
  server_mtime?: number;
  can_import_for_course?: boolean;
};
export type DriveAuthorisation = { authorize_url: string; redirect_uri: string };
type Listing = {
  dir?: string;
  order?: string;
  desc?: number;
  start?: number;
  limit?: number;
  folder_only?: boolean;
};
/**
 * An import can fail inside an answer that arrives normally, and the call doesn't check `success`.
 * Callers have to look at it themselves, and at `error` for the reason.
 */
export type ImportedFile = {
  success: boolean;
  content_id?: number | null;
  filename?: string | null;
  error?: string | null;
};
export type ImportedFolder = { imported: { success: boolean }[]; skipped: { reason?: string }[] };

/**
 * Keeps both lists countable: an answer without `skipped` reads as an empty array.
 */
const importedFolder = record<ImportedFolder>({ imported: list(), skipped: list() });

/**
 * `unbindBaidu` treats a 404 as done and then answers an empty object, so the status fields can be
 * absent there.
 */
export const cloudDriveApi = {
  getBaiduStatus: call('GET /learning/cloud-drive/baidu/status')<BaiduBindingStatus>,
  /** The page that asks the learner, and the address to which it comes back. */
  getBaiduAuthorizeUrl: call('GET /learning/cloud-drive/baidu/authorize-url')<
    DriveAuthorisation,
    { state?: string }
  >,
  exchangeBaiduCode: call('POST /learning/cloud-drive/baidu/exchange-code')<
    unknown,
    { code: string; state?: string | null }
  >,
  unbindBaidu: call('DELETE /learning/cloud-drive/baidu/binding')<BaiduBindingStatus>,
  listBaiduDirectory: call('GET /learning/cloud-drive/baidu/list', { answer: rows<BaiduFileEntry>() })<
    { items: BaiduFileEntry[] },
    Listing
  >,
  importBaiduFile: call('POST /learning/cloud-drive/baidu/import-file')<
    ImportedFile,
    { fs_id: number; title_hint?: string; folder_id?: number | null }
  >,
  importBaiduFolder: call('POST /learning/cloud-drive/baidu/import-folder', { answer: importedFolder })<
    ImportedFolder,
    { dir: string; folder_id?: number | null; max_items?: number }
  >,
};
