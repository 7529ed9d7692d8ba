import type { CourseNode } from '@/lib/api/courses';
import { webAddress } from '@/lib/web-address';
import { byOrder, isLesson } from './outline';
import { readSourceReference } from './sources';

const SITES = /^https?:\/\/([\w-]+\.)*(bilibili\.com|b23\.tv)([/:?#]|$)/i;

type FromVideo = Pick<CourseNode, 'external_url' | 'source_type' | 'source_reference'>;

/** The page of the video that a lesson was made from. */
export function bilibiliPageUrlFromNode(node: FromVideo) {
  const address = webAddress(node.external_url);
  if (address && (SITES.test(address) || node.source_type === 'bili_video')) return address;
  const { bvid, part } = readSourceReference(node);
  return bvid ? `https://www.bilibili.com/video/${bvid}${part > 1 ? `?p=${part}` : ''}` : '';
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
