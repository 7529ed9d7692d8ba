import { call } from './call';

/** A short address for the mini program; a QR code is an image address or a data address. */
export type ShareRedirectLink = { code: string; qrcode_url?: string | null };

export const shareRedirectApi = {
  create: call('POST /share-redirect')<
    ShareRedirectLink,
    { kind: string; target_id: string; extra?: Record<string, unknown>; source_tag?: string }
  >,
  getQrcode: call('POST /share-redirect/{code}/qrcode')<{ qrcode_url: string }>,
};
