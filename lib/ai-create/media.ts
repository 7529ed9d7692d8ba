import type { MediaLinkPreview } from '@/lib/api/media';

/** What a link led to, in the words for it: a podcast, or a video. */
export function mediaOf({ platform, author_name, duration_seconds }: MediaLinkPreview) {
  const isVideo = platform === 'bilibili';
  const minutes = (duration_seconds ?? 0) > 0 ? ` · ${Math.round(Number(duration_seconds) / 60)} 分钟` : '';
  return {
    icon: isVideo ? ('play-circle-outline' as const) : ('mic-outline' as const),
    facts: [
      author_name ? `${isVideo ? 'UP主' : '主播'}：${author_name}` : '',
      (isVideo ? 'B 站视频' : '小宇宙播客') + minutes,
    ],
  };
}
