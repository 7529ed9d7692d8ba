import { ComingTab } from '@/components/ui/ComingTab';

export default function HomeScreen() {
  return <ComingTab title="首页" />;
}
