import type { Course } from '@/lib/api/courses';

/** What a course is to its viewer, of which follows what they may do with it. */
export function relationTo(
  { user_id, forked_from_id, viewer_relationship }: Partial<Course>,
  viewerId: number | undefined,
) {
  const isOwner = Boolean(viewerId) && user_id === viewerId;
  const isCopy = Number(forked_from_id) > 0;
  return {
    /** Whoever holds a copy may change its outline too. */
    isOwner,
    isCopy,
    isCreator: isOwner && !isCopy,
    hasAccess: isOwner || (viewer_relationship ?? 'none').toLowerCase() !== 'none',
  };
}

export type Relation = ReturnType<typeof relationTo>;
