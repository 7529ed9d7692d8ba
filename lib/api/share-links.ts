import { call } from './call';
import type { SharedContentPreview } from './library';

/** A short address for the mini program; a QR code is an image address or a data address. */
export type ShareRedirectLink = { code: string; qrcode_url?: string | null };

/** What a code stands for. It opens at its path, or it is a single file to read; else there is only its name. */
export type SharedThing = {
  title: string;
  /** Who shares it, and why it can't be opened. */
  text: string;
  path?: string;
  file?: SharedContentPreview;
  /** All of it to read, as Markdown, where it has no page for others. */
  words?: string;
};

export const shareRedirectApi = {
  create: call('POST /share-redirect')<
    ShareRedirectLink,
    { kind: string; target_id: string; extra?: Record<string, unknown>; source_tag?: string }
  >,
  open: call('GET /share-redirect/{code}')<SharedThing>,
  getQrcode: call('POST /share-redirect/{code}/qrcode')<{ qrcode_url: string }>,
};
