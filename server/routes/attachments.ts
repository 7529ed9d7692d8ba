import type { Context } from '../context';
import { addressOf } from '../files';
import { refuse } from '../route';
import { checkUpload } from '../upload-limits';

export function attachmentRoutes({ route, attachments }: Context) {
  route('POST /agent/attachments/presign', ({ user, body, origin }) => {
    const name = String(body.filename ?? '').trim() || refuse(400, '缺少文件名');
    const type = String(body.content_type || 'application/octet-stream');
    const size = typeof body.file_size === 'number' ? body.file_size : undefined;
    const most = checkUpload(user, { name, type, size });
    const { path, upload } = attachments.presign(user, { name, type }, most);
    return {
      success: true,
      upload_url: origin + upload,
      download_url: addressOf(origin, path),
      cos_key: path.slice(1),
      content_type: type,
    };
  });
}
