import { ComingTab } from '@/components/ui/ComingTab';

export default function ExploreScreen() {
  return <ComingTab title="发现" />;
}
