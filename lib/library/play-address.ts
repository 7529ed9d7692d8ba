import type { ContentItem } from '@/lib/api/library';
import { webAddress } from '@/lib/web-address';

/** Where a video plays: its file, or the page that its text names. */
export const playAddress = ({ file_url, text_content }: ContentItem) =>
  webAddress(file_url) ?? webAddress(text_content);

/** Whether the phone's own player takes it; anything else is a page that brings a player. */
export const isVideoFile = (address: string, mimeType: string | null | undefined) =>
  mimeType?.startsWith('video/') || /\.(mp4|webm|m3u8)$/i.test(address);
