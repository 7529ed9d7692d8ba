import { Pill } from '@/components/ui';
import type { CourseSource } from '@/lib/courses/title';

const LOOKS = {
  B站视频: { icon: 'play-circle', color: '#be185d', fill: '#fce7f3' },
  链接课程: { icon: 'link-outline', color: '#3d5ad4', fill: '#e9eeff' },
} as const;

/** Where a course that is called by its link comes from. */
export const SourcePill = ({ source }: { source?: CourseSource }) =>
  source ? <Pill label={source} {...LOOKS[source]} /> : null;
