import type { ContentItem } from '@/lib/api/library';
import { webAddress } from '@/lib/web-address';

/** Where a video plays: its file, or the page that its text names. */
export const playAddress = ({ file_url, text_content }: ContentItem) =>
  webAddress(file_url) ?? webAddress(text_content);

/** Whether the phone's own player takes it, as it does all that was uploaded; else it is a page that brings one. */
export const isVideoFile = (address: string, { original_filename, mime_type }: ContentItem) =>
  Boolean(original_filename) || mime_type?.startsWith('video/') || /\.(mp4|webm|m3u8)$/i.test(address);
