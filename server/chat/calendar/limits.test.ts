import { expect, test } from 'vitest';
import { besideLimits, endOfDay, limitsIn } from './limits';

const EVENING = 19.5 * 60;

/** By when an evening is over, how much there may be of it, and what else is said. */
test.each([
  ['晚上10点以后不学', '22', ''],
  ['1月1号排到11点太晚了，晚上10点以后不学', '22', ''],
  ['每天只学一科就行，别超过10点', '22 one', ''],
  ['别太晚，10点半前要睡觉，周五不排', '22.5', '周五不排'],
  ['每天晚上最多一个半小时', '90', ''],
  ['不要每天都排三科，一天一科', 'one', ''],
  ['一天一门，周末休息', 'one', '周末休息'],
  // These set none.
  ['下午三点以后不上班', '', '下午三点以后不上班'],
  ['晚上九点以后有空', '', '晚上九点以后有空'],
  ['每次最多40分钟', '', '每次最多40分钟'],
  ['生物每天最多半小时', '', '生物每天最多半小时'],
])('%s', (said, limits, more) => {
  const { most, isOneADay } = limitsIn(said);
  const end = endOfDay(limitsIn(said), EVENING) / 60;
  const told = [Number.isFinite(end) && end, most, isOneADay && 'one'].filter(Boolean).join(' ');
  expect([told, besideLimits(said)]).toEqual([limits, more]);
});
