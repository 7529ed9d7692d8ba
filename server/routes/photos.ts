/*
 * Has a helper turn an uploaded picture into a scan or an ID photo, as the prompt decides, and
 * answers with the address of the new file.
 */
import type { Context } from '../context';
import { addressOf, pathOf } from '../files';
import { Refusal, refuse } from '../refusal';

type Made = { success: boolean; image_url?: string | null; error?: string | null };

export function photoRoutes({ route, store, files, helpers }: Context) {
  route('POST /study/tools/photo-cutout')<Made>(async ({ user, body, origin }) => {
    const path = pathOf(body.typed('image_url') ?? '');
    // Knowing an address isn't enough: the file must be recorded as sent by this very user, and
    // must still exist.
    const sent = path && store.sentFiles.first({ file: path, user_id: user.id });
    if (!sent || !files.has(path)) refuse(400, '图片地址无效，请重新上传');
    const prompt = body.text('prompt') ?? '';
    const picture = files.read(path);
    // The first six-digit hex color in the prompt counts, such as #1a2B3c. Without one, or when
    // the prompt asks for transparency, the helper gets undefined.
    const [color] = /#[\da-f]{6}/i.exec(prompt) ?? [];
    try {
      const made = /扫描/.test(prompt)
        ? await helpers.ask(user.id, 'makeScan', picture)
        : await helpers.ask(user.id, 'makeIdPhoto', picture, /透明/.test(prompt) ? undefined : color);
      const file = files.keep('photo.png', Buffer.from(made));
      // Like the picture that it was made from, it stays for as long as somebody may still fetch it.
      store.sentFiles.add({ file, user_id: user.id });
      return { success: true, image_url: addressOf(origin, file) };
    } catch (error) {
      if (error instanceof Refusal) return { success: false, error: error.message };
      throw error;
    }
  });
}
