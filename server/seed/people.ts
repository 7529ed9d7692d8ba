import { newUser } from '../accounts';
import type { Context } from '../context';
import type { Store } from '../store';

/** The authors of the public material; anybody can sign in as one of them with the number. */
const authors = {
  林知行: { phone: '19900000001', user_desc: '考研政治与英语，整理了五年的真题笔记。' },
  周以宁: { phone: '19900000002', user_desc: '法考一次通过，喜欢把法条画成图。' },
  陈书白: { phone: '19900000003', user_desc: '高中物理老师，业余做闪卡。' },
};

export function seedPeople({ store }: Context) {
  for (const [nickname, { phone, user_desc }] of Object.entries(authors))
    newUser(store, phone, { nickname, user_desc });
}

export function authorOf(store: Store, nickname: keyof typeof authors) {
  const author = store.users.first({ phone: authors[nickname].phone });
  if (!author) throw new Error(`${nickname} has not been planted`);
  return author;
}
