import { linkTo } from '@/lib/screens';
import type { Context } from '../context';

/** What the makers tell their learners, and a notice that leads there. */
export function seedNews({ store }: Context) {
  const { id } = store.news.add({
    title: '考前一个月，先做减法',
    category: '备考',
    author_name: '翎学编辑部',
    summary: '把时间留给错题、星标和每天一次的主动回忆。',
    content_format: 'markdown',
    content: `## 少读，多想

合上书，把刚学的内容讲一遍，比再读一遍有用。讲不出来的地方，就是今天要补的地方。

## 每天固定三件事

- 做一组题，当天订正
- 复习到期的闪卡
- 睡前用五分钟回想今天学了什么

## 最后一周

只看错题和笔记，按考试的时间作息。`,
  });
  for (const { id: user_id } of store.users.where({}))
    store.notifications.add({
      user_id,
      type: 'system',
      title: '新文章：考前一个月，先做减法',
      body: '把时间留给错题、星标和每天一次的主动回忆。',
      link: linkTo('/news/[id]', { id }),
    });
}
