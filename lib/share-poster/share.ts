import { fetchAddress } from '@/lib/api/download';
import { shareRedirectApi } from '@/lib/api/share-links';
import { loadDrawings } from '@/lib/drawing/engine';
import { fileNameOf } from '@/lib/file-names';
import { front } from '@/lib/front';
import { logger } from '@/lib/logger';
import { findInCache, writeToCache } from '@/lib/platform/cache';
import { confirm } from '@/lib/platform/dialog';
import { shareFile } from '@/lib/platform/share-file';
import type { SharePosterPayload } from './poster';

type ShareTarget = Pick<SharePosterPayload, 'kind' | 'targetId' | 'extra' | 'sourceTag'>;

/**
 * Hands something of the app on, as a poster with a code that leads to it, while the screen that asked for it is
 * still in front. Who calls it tells the learner when that failed: the error's message says why.
 */
export async function shareWithMiniprogramQr(payload: SharePosterPayload) {
  const screen = front.get();
  const { code, qrcodeLocalPath } = await buildShareQrLocal(payload);
  const filename = `share-poster-${Date.now()}.png`;
  const poster = await drawPoster(payload, qrcodeLocalPath, filename).catch((error: unknown) => {
    logger.warn('[sharePoster] renderPosterImage failed, fallback to bare QR', error);
  });
  const filePath = poster ?? qrcodeLocalPath;
  if (front.get() !== screen) return null;
  const dialogTitle = payload.title ? `分享 ${payload.title}` : '分享给朋友';
  const shared = await shareFile({ uri: filePath, filename, mimeType: 'image/png' }, dialogTitle);
  if (!shared) throw new Error('当前设备不支持系统分享');
  return { ok: true, code, filePath, fallback: !poster };
}

/** Friends can't open what isn't public: answers whether its maker wants to change that first. */
export const wantsItPublic = (name: string) =>
  confirm(`${name}还没有公开`, '公开之后，好友才能打开你的分享。', { yes: '去公开' });

async function drawPoster(payload: SharePosterPayload, qrCode: string, filename: string) {
  const { renderPosterImage } = await loadDrawings();
  return writeToCache(filename, await renderPosterImage(payload, qrCode));
}

/** Has the server make a code for the thing shared, and fetches the picture of that code. */
export async function buildShareQrLocal({ kind, targetId, extra = {}, sourceTag }: ShareTarget) {
  const { code, qrcode_url } = await shareRedirectApi.create({
    kind,
    target_id: String(targetId),
    extra,
    source_tag: sourceTag || 'app-share',
  });
  const reference = qrcode_url || (await shareRedirectApi.getQrcode({ code })).qrcode_url;
  if (!reference) throw new Error('qrcode_url empty');
  return { code, qrcodeLocalPath: await downloadQrcodeLocal(reference, code) };
}

/** Puts a code's picture into the cache. Only a whole picture is ever written, so that no failure stays. */
export async function downloadQrcodeLocal(reference: string, code: string) {
  if (reference.startsWith('data:')) {
    const [, type, data] = /^data:([^;]+);base64,(.+)$/s.exec(reference) ?? [];
    if (!type || !data) throw new Error('bad data URL');
    const bytes = Uint8Array.from(atob(data), (letter) => letter.charCodeAt(0));
    return writeToCache(`share-qr-${code}-${Date.now()}.${type.includes('jpeg') ? 'jpg' : 'png'}`, bytes);
  }
  const name = `share-qr-${code}.${/\.jpe?g$/i.test(fileNameOf(reference)) ? 'jpg' : 'png'}`;
  const kept = findInCache(name);
  if (kept) return kept;
  const answer = await fetchAddress(reference);
  return writeToCache(name, new Uint8Array(await answer.arrayBuffer()));
}
