import { Redirect } from 'expo-router';
import { useTextParam } from '@/lib/route-params';

const TABS = ['content', 'practice', 'tool', 'plaza'];

/** Where links of old lead to. */
export default function ExploreIndexRedirect() {
  const tab = useTextParam('tab');
  return <Redirect href={{ pathname: '/(tabs)/explore', params: TABS.includes(tab) ? { tab } : {} }} />;
}
