import type { Context } from '../context';
import { addressOf } from '../files';
import { refuse } from '../route';
import { checkUpload } from '../upload-limits';

export function attachmentRoutes({ route, attachments }: Context) {
  route('POST /agent/attachments/presign', ({ user, body, origin }) => {
    const name = String(body.filename ?? '').trim() || refuse(400, '缺少文件名');
    const content_type = String(body.content_type || 'application/octet-stream');
    const size = typeof body.file_size === 'number' ? body.file_size : undefined;
    const { path, upload } = attachments.presign(
      user,
      name,
      checkUpload(user, { name, type: content_type, size }),
    );
    return {
      success: true,
      upload_url: origin + upload,
      download_url: addressOf(origin, path),
      cos_key: path.slice(1),
      content_type,
    };
  });
}
