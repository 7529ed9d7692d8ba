import type { Page } from '@/lib/api/call';
import type { FeedbackItem } from '@/lib/api/feedback';
import { linkTo } from '@/lib/screens';
import type { Context } from '../context';
import { gone, refuse } from '../refusal';
import { type Done, EventAnswer } from '../route';
import type { Shown } from '../shown';
import { converse, feedbackManner } from '../support/assistant';
import type { Feedback } from '../support/records';

const MOST_WRITTEN = 1000;

const shown = (item: Feedback): Shown<FeedbackItem> => {
  const { id, category, content, contact, source, status, official_reply, replied_at, created_at } = item;
  return { id, category, content, contact, source, status, official_reply, replied_at, created_at };
};

export function feedbackRoutes({ route, store }: Context) {
  const { feedback, helpArticles, notifications } = store;

  route.open('POST /feedback/submit')<Done & { id: number }>(({ user, body }) => {
    const content = body.text('content') || refuse(400, '请填写反馈内容');
    if ([...content].length > MOST_WRITTEN) refuse(400, `反馈内容最多 ${MOST_WRITTEN} 字`);
    const category = body.text('category') || undefined;
    const { id } = feedback.add({
      user_id: user?.id,
      category,
      content,
      contact: body.text('contact'),
      source: body.text('source'),
      device_info: body.text('device_info'),
      app_version: body.text('app_version'),
      target_type: body.text('target_type'),
      target_id: body.text('target_id'),
      reason_code: body.text('reason_code'),
    });
    if (user && category === 'report')
      notifications.add({
        user_id: user.id,
        type: 'system',
        title: '举报已受理',
        body: `我们收到了你的举报：${content}。处理结果会在 3 个工作日内通知你。`,
        link: linkTo('/my/feedback/[id]', { id }),
      });
    return { success: true, id };
  });

  route.open('GET /feedback/list')<Page<FeedbackItem>>(({ user, query }) => {
    if (!user) return { items: [], total: 0 };
    const mine = { user_id: user.id };
    return {
      items: feedback.where(mine, { newest: true, ...query.slice(20) }).map(shown),
      total: feedback.count(mine),
    };
  });
  route.open('GET /feedback/{id}')<{ item: FeedbackItem }>(({ user, params }) => {
    const item = feedback.get(params.id);
    return user && item?.user_id === user.id ? { item: shown(item) } : gone('记录不存在或无权查看');
  });

  route.open('POST /feedback/assistant/chat/stream')<EventAnswer>(
    ({ body }) => new EventAnswer(converse(helpArticles.where({}), body, feedbackManner)),
  );
}
