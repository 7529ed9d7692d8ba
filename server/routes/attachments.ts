/*
 * Hands out an upload address for one file. The name, type and size in the request are checked
 * first, and the limit which that check returns is passed on to the presigning.
 */
import type { UploadPlace } from '@/lib/api/agents';
import type { Context } from '../context';
import { refuse } from '../refusal';
import { checkUpload } from '../upload-limits';

export function attachmentRoutes({ route, attachments }: Context) {
  route('POST /agent/attachments/presign')<UploadPlace>(({ user, body, origin }) => {
    const name = body.text('filename') || refuse(400, '缺少文件名');
    const type = body.text('content_type') || 'application/octet-stream';
    const size = body.count('file_size');
    const most = checkUpload(user, { name, type, size });
    const { path, upload } = attachments.presign(user, { name, type }, most);
    // The key is the download path without its first character: a path of /a/b would give a/b.
    return {
      success: true,
      upload_url: origin + upload,
      download_url: origin + path,
      cos_key: path.slice(1),
      content_type: type,
    };
  });
}
