import { useState } from 'react';
import { CourseCenterList } from '@/components/course-center/CourseCenterList';
import { IconButton, Screen } from '@/components/ui';
import { courseApi } from '@/lib/api/courses';
import { getMarketCourses } from '@/lib/api/discover';
import { coursesToDiscover, isCourse } from '@/lib/courses/market';
import { ALL, categoryOf } from '@/lib/courses/overview';
import { useVisible } from '@/lib/hidden-content';
import { beside, toTheEnd, useLoad, usePages } from '@/lib/load';
import { openPath } from '@/lib/navigation';

const loadOwnCourses = toTheEnd(courseApi.listCourses);
/** With more courses of their own, learners get a few picks in place of the whole market. */
const FEW = 3;
const PICKS = 4;

/** The learner's own courses, and public ones to find. */
export default function CourseCenterScreen() {
  const own = useLoad(loadOwnCourses, { include_public: false });
  const courses = own.data?.filter(isCourse) ?? [];
  const [picked, pick] = useState(ALL);
  // Its last course may have gone meanwhile.
  const category = courses.some((course) => categoryOf(course) === picked) ? picked : ALL;

  const hasMany = courses.length > FEW;
  const market = usePages(getMarketCourses.orThrow, {
    limit: 20,
    category: hasMany || category === ALL ? undefined : category,
  });
  const visible = useVisible();
  const found = visible(coursesToDiscover(market.data ?? [], courses), 'course');

  return (
    <Screen
      title="课程中心"
      right={
        <IconButton
          icon="search-outline"
          label="搜索课程"
          onPress={() => openPath('/explore/market-search', { type: 'course' })}
        />
      }
    >
      <CourseCenterList
        own={own}
        courses={courses}
        category={category}
        onCategory={pick}
        market={{ ...market, ...beside(market, own) }}
        found={hasMany ? found.slice(0, PICKS) : found}
        hasMany={hasMany}
      />
    </Screen>
  );
}
