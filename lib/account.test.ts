import { expect, test } from 'vitest';
import { bioPreview, formatAccountId, maskPhone } from './account';

test('an account is told by the best number that it has, and its phone never whole', () => {
  expect(formatAccountId({ id: 7, uid: 'u7', user_displayid: ' 10007 ' })).toBe('10007');
  expect(formatAccountId({ id: 7, uid: '', user_displayid: ' ' })).toBe('7');
  expect([undefined, '12345', '13800000001', '008613800000001'].map(maskPhone)).toEqual([
    '未绑定',
    '未绑定',
    '138****0001',
    '008613800000001',
  ]);
  expect([' ', '二十四', '长'.repeat(25)].map(bioPreview)).toEqual([
    '未填写',
    '二十四',
    `${'长'.repeat(24)}…`,
  ]);
});
