import { ComingTab } from '@/components/ui/ComingTab';

export default function StudyDataScreen() {
  return <ComingTab title="数据与复习" />;
}
