import { StudyDataPage } from '@/components/study-data/StudyDataPage';
import { TabErrorBoundary } from '@/components/ui';

export default function StudyTabScreen() {
  return (
    <TabErrorBoundary tabName="study-data-tab">
      <StudyDataPage />
    </TabErrorBoundary>
  );
}
