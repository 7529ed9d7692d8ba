import type { Page } from '@/lib/api/call';
import type { PlatformRequest, PlatformRequestComment } from '@/lib/api/requests';
import { asWritten, CONTENT_CATEGORIES, categoryOnBoard, FEATURE_CATEGORIES } from '@/lib/requests/board';
import { withoutPrivate } from '@/lib/requests/private-blocks';
import { clip } from '@/lib/text';
import type { Context } from '../context';
import { gone, refuse } from '../refusal';

const contents = CONTENT_CATEGORIES.map(({ value }) => value);
const features = FEATURE_CATEGORIES.map(({ value }) => value);
const MOST_WRITTEN = 2000;

const shortEnough = (text: string) =>
  [...text].length > MOST_WRITTEN ? refuse(400, `内容最多 ${MOST_WRITTEN} 字`) : text;

/** What is said in less can be read at a glance as it is. */
const LEAST_SUMMED_UP = 100;
/** A line that says what is wished for. */
function summaryOf(request: { title: string; description: string }) {
  const { title, description } = asWritten(request);
  if (description.length < LEAST_SUMMED_UP) return '';
  const wish = withoutPrivate(title) || '见描述';
  const [first = ''] = withoutPrivate(description)
    .split(/[。！？!?\n]/)
    .map((sentence) => sentence.trim())
    .filter((sentence) => sentence && !wish.includes(sentence));
  return `希望：${clip(wish, 60, '…')}${first ? `；${clip(first, 60, '…')}` : ''}。`;
}

/** The board on which learners wish for content and features. */
export function requestRoutes({ route, store, board }: Context) {
  const { requests, requestVotes, requestComments, together } = store;

  route.open('GET /plugins/platform-requests')<Page<PlatformRequest>>(({ user, query }) => {
    const { limit, offset } = query.slice(80);
    const isMine = query.flag('mine_only');
    if (isMine && !user) return { items: [], total: 0 };
    const category = query.text('category');
    const kind = query.flag('discover_only') ? contents : query.flag('feature_only') ? features : undefined;
    const wanted = category ? [category] : kind;
    const found = requests
      .where(
        {
          status: query.flag('pending_only') ? ['open', 'planned', 'in_progress'] : undefined,
          ...(isMine ? { user_id: user?.id } : { is_public: true, review: 'approved' }),
        },
        { by: 'created_at', newest: true },
      )
      // Authors find their own where they wrote it.
      .filter((request) => !wanted || wanted.includes(isMine ? request.category : categoryOnBoard(request)));
    if (query.choice('sort', ['votes', 'newest']) !== 'newest') {
      const votes = requestVotes.countBy('request_id', { request_id: found.map(({ id }) => id) });
      found.sort((one, other) => (votes.get(other.id) ?? 0) - (votes.get(one.id) ?? 0));
    }
    return { items: board.listed(found.slice(offset, offset + limit), user), total: found.length };
  });

  route('POST /plugins/platform-requests')<{ request_id: number }>(({ user, body }) => {
    const title = shortEnough(body.text('title') || refuse(400, '请填写需求标题'));
    const description = shortEnough(body.text('description') ?? '');
    const { id } = requests.add({
      user_id: user.id,
      title,
      description,
      summary: summaryOf({ title, description }),
      review: 'pending',
      category: body.choice('category', [...features, ...contents]),
      is_public: body.flag('is_public'),
      contact_note: shortEnough(body.text('contact_note') ?? ''),
    });
    return { request_id: id };
  });

  route.open('GET /plugins/platform-requests/{request_id}')<{ item?: PlatformRequest }>(
    ({ user, params }) => ({
      item: board.listed([board.open(params.request_id, user)], user)[0],
    }),
  );
  route('DELETE /plugins/platform-requests/{request_id}')(({ user, params }) => {
    const { id, user_id } = board.open(params.request_id, user);
    if (user_id !== user.id) refuse(403, '只能删除自己提交的需求');
    board.remove(id);
    return { success: true };
  });

  route('POST /plugins/feature-requests/{request_id}/vote')<{ is_voted: boolean; vote_count: number }>(
    ({ user, params, body }) => {
      const request = board.open(params.request_id, user);
      if (!board.isOnBoard(request)) refuse(409, '还没有在需求广场公开的需求不能投票');
      const request_id = request.id;
      const own = { request_id, user_id: user.id };
      return together(() => {
        const had = requestVotes.removeWhere(own) > 0;
        const is_voted = body.flag('is_voted') ?? !had;
        if (is_voted) requestVotes.add(own);
        return { is_voted, vote_count: requestVotes.count({ request_id }) };
      });
    },
  );

  route.open('GET /plugins/platform-requests/{request_id}/comments')<Page<PlatformRequestComment>>(
    ({ user, params, query }) => {
      const about = { request_id: board.open(params.request_id, user).id };
      return {
        items: board.said(requestComments.where(about, query.slice(80)), user),
        total: requestComments.count(about),
      };
    },
  );
  route('POST /plugins/platform-requests/{request_id}/comments')<{ comment?: PlatformRequestComment }>(
    ({ user, params, body }) => {
      const comment = requestComments.add({
        request_id: board.open(params.request_id, user).id,
        user_id: user.id,
        content: shortEnough(body.text('content') || refuse(400, '请输入评论内容')),
      });
      return { comment: board.said([comment], user)[0] };
    },
  );
  route('DELETE /plugins/platform-requests/{request_id}/comments/{comment_id}')(({ user, params }) => {
    const own = { id: params.comment_id, request_id: params.request_id, user_id: user.id };
    if (!requestComments.removeWhere(own)) gone('评论不存在');
    return { success: true };
  });
}
