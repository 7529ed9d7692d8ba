import { Redirect } from 'expo-router';

/** Where links of old lead to. */
export default function CourseSearchLegacyRedirect() {
  return <Redirect href={{ pathname: '/explore/market-search', params: { type: 'course' } }} />;
}
