export { StudySessionsPage as default } from '@/components/study-data/StudySessionsPage';
