import { ComingTab } from '@/components/ui/ComingTab';

export default function AiCreateScreen() {
  return <ComingTab title="AI 创作" />;
}
