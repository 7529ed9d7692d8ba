import type { CourseNode } from '@/lib/api/courses';
import { webAddress } from '@/lib/web-address';
import { VIDEO_HOSTS, VIDEO_PAGES } from './media-sites';
import { byOrder, isLesson } from './outline';
import { readSourceReference } from './sources';

const SITE = VIDEO_HOSTS.join('|').replaceAll('.', '\\.');
const SITES = new RegExp(`^https?://([\\w-]+\\.)*(${SITE})([/:?#]|$)`, 'i');
export const isVideoSite = (address: string) => SITES.test(address);

type FromVideo = Pick<CourseNode, 'external_url' | 'source_type' | 'source_reference'>;

/** The page of the video that a lesson was made from. */
export function bilibiliPageUrlFromNode(node: FromVideo) {
  const address = webAddress(node.external_url);
  if (address && (isVideoSite(address) || node.source_type === 'bili_video')) return address;
  const { bvid, part } = readSourceReference(node);
  return bvid ? `https://www.${VIDEO_PAGES}${bvid}${part > 1 ? `?p=${part}` : ''}` : '';
}

/** That of the first lesson with one, which stands for the whole course. */
export function pickFirstBilibiliCompanionUrl(nodes: CourseNode[]) {
  const lessons = nodes.filter(isLesson).toSorted(byOrder);
  for (const lesson of lessons) {
    const address = bilibiliPageUrlFromNode(lesson);
    if (address) return address;
  }
  return '';
}

const FAILED = { label: '解析失败', color: '#b91c1c', fill: '#fef2f2' };
const DONE = { label: '已转写', color: '#047857', fill: '#ecfdf5' };
const RUNNING = { label: '解析中', color: '#1d4ed8', fill: '#eff6ff' };
const READY = { label: '待转写', color: '#b45309', fill: '#fffbeb' };
const IDLE = { label: '未解析', color: '#64748b', fill: '#f8fafc' };

/** How far the server is with the sound of a lesson's video; nothing where it has none. */
export function resolveBiliParseBadge(node: CourseNode) {
  if (node.source_type !== 'bili_video') return null;
  const [fetched, written] = [node.audio_fetch_status, node.transcribe_status].map(
    (status) => status?.toLowerCase() ?? 'idle',
  );
  if (fetched === 'failed' || written === 'failed') return FAILED;
  if (written === 'done') return DONE;
  if (written === 'running' || written === 'pending' || fetched === 'fetching' || fetched === 'pending')
    return RUNNING;
  return fetched === 'ready' ? READY : IDLE;
}
