import type { Context } from '../context';
import { EventAnswer, gone, refuse } from '../route';
import { now } from '../store';
import { converse, feedbackManner } from '../support/assistant';
import { findArticles } from '../support/search';

const PAGE = 20;
const MOST_WRITTEN = 1000;

export function feedbackRoutes({ route, store }: Context) {
  const { feedback, helpArticles, notifications } = store;

  const unanswered = { status: 'pending', official_reply: '', replied_at: null } as const;
  /** What the help centre explains is answered at once; the rest waits for its makers. */
  function answered(content: string) {
    const [article] = findArticles(helpArticles.where({}), content);
    if (!article) return unanswered;
    const official_reply = `感谢反馈！这个问题可以参考帮助文章《${article.title}》：${article.summary}`;
    return { status: 'replied', official_reply, replied_at: now() } as const;
  }

  route.open('POST /feedback/submit', ({ user, body }) => {
    const text = (field: string) => String(body[field] ?? '').trim();
    const content = text('content');
    if (!content) refuse(400, '请填写反馈内容');
    if ([...content].length > MOST_WRITTEN) refuse(400, `反馈内容最多 ${MOST_WRITTEN} 字`);
    const category = text('category') || 'other';
    const isReport = Boolean(body.target_type);
    const { id } = feedback.add({
      user_id: user?.id ?? null,
      category,
      content,
      contact: text('contact'),
      source: text('source'),
      device_info: text('device_info'),
      app_version: text('app_version'),
      ...(isReport && {
        target_type: text('target_type'),
        target_id: text('target_id'),
        reason_code: text('reason_code'),
      }),
      ...(category === 'report' ? unanswered : answered(content)),
      created_at: now(),
    });
    if (user && category === 'report')
      notifications.add({
        user_id: user.id,
        type: 'system',
        title: '举报已受理',
        body: `我们收到了你的举报：${content}。处理结果会在 3 个工作日内通知你。`,
        link: `/my/feedback/${id}`,
        is_read: false,
        created_at: now(),
      });
    return { success: true, id };
  });

  route.open('GET /feedback/list', ({ user, query }) => {
    if (!user) return { items: [], total: 0 };
    const offset = (Math.max(Number(query.page) || 1, 1) - 1) * PAGE;
    const mine = { user_id: user.id };
    return {
      items: feedback.where(mine, { newest: true, limit: PAGE, offset }),
      total: feedback.count(mine),
    };
  });
  route.open('GET /feedback/{id}', ({ user, params }) => {
    const item = feedback.get(params.id);
    return user && item?.user_id === user.id ? { item } : gone('记录不存在或无权查看');
  });

  route.open(
    'POST /feedback/assistant/chat/stream',
    ({ body }) => new EventAnswer(converse(helpArticles.where({}), body, feedbackManner)),
  );
}
