import type { PlatformRequest, PlatformRequestComment } from '@/lib/api/requests';
import { asWritten, CONTENT_CATEGORIES, categoryOnBoard, FEATURE_CATEGORIES } from '@/lib/requests/board';
import { withoutPrivate } from '@/lib/requests/private-blocks';
import { gone } from '../refusal';
import type { Shown } from '../shown';
import type { Store, User } from '../store';
import type { BoardRequest, RequestComment } from './records';

export type Board = ReturnType<typeof openBoard>;

const LABELS = new Map(
  [...CONTENT_CATEGORIES, ...FEATURE_CATEGORIES].map(({ value, label }) => [value, label]),
);

/** What learners wish for, and what others say to it. */
export function openBoard({ requests, requestVotes, requestComments, users, together }: Store) {
  /** Their contact details are nobody's business but the author's, and neither is what the operators say. */
  function privateOf(request: BoardRequest, viewer: User | null) {
    const { user_id, contact_note, is_public, review, review_note } = request;
    const { title, description } = asWritten(request);
    if (user_id !== viewer?.id)
      return {
        author_id: null,
        title: withoutPrivate(title) || '见描述',
        description: withoutPrivate(description),
      };
    const reviewed = is_public ? { moderation_status: review, moderation_note: review_note } : {};
    return { author_id: user_id, title, description, contact_note, ...reviewed };
  }
  const isOnBoard = ({ is_public, review }: BoardRequest) => is_public && review === 'approved';
  /** Whoever wishes for something isn't named, nor when they join in the discussion. */
  const nameOf = (people: User[], user_id: number) =>
    `用户 ***${people.find(({ id }) => id === user_id)?.user_displayid?.slice(-4) ?? ''}`;

  return {
    listed(list: BoardRequest[], viewer: User | null): Shown<PlatformRequest>[] {
      const request_id = list.map(({ id }) => id);
      const votes = requestVotes.countBy('request_id', { request_id });
      const comments = requestComments.countBy('request_id', { request_id });
      const own = viewer ? requestVotes.where({ request_id, user_id: viewer.id }) : [];
      const authors = users.where({ id: list.map(({ user_id }) => user_id) });
      return list.map((request) => {
        const { id, category, status, is_public, created_at } = request;
        return {
          id,
          ai_summary: request.summary,
          category,
          category_label: LABELS.get(categoryOnBoard(request)) ?? '其他',
          status,
          is_public,
          created_at,
          ...privateOf(request, viewer),
          author_name: nameOf(authors, request.user_id),
          vote_count: votes.get(id) ?? 0,
          is_voted: own.some((vote) => vote.request_id === id),
          comment_count: comments.get(id) ?? 0,
        };
      });
    },
    isOnBoard,
    /** What the viewer may see: what stands on the board, and their own. */
    open(id: number, viewer: User | null) {
      const request = requests.get(id);
      return request && (isOnBoard(request) || request.user_id === viewer?.id)
        ? request
        : gone('记录不存在或无权查看');
    },
    remove: (request_id: number) =>
      together(() => {
        requestVotes.removeWhere({ request_id });
        requestComments.removeWhere({ request_id });
        requests.remove(request_id);
      }),
    said(comments: RequestComment[], viewer: User | null): Shown<PlatformRequestComment>[] {
      const authors = users.where({ id: comments.map(({ user_id }) => user_id) });
      return comments.map(({ id, user_id, content, created_at }) => ({
        id,
        content,
        created_at,
        author_name: nameOf(authors, user_id),
        is_mine: user_id === viewer?.id,
      }));
    },
  };
}
