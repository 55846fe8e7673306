import { useEffect } from 'react';
import { loadGrantedFeatures, useAppDispatch, useAppSelector, useCurrentUser } from '@/renderer/store';

/** Works out from plan and catalogue what the user may do with which CRM. */
export function useGrantedFeatures(): void {
  const dispatch = useAppDispatch();
  const supportedIntegrations = useAppSelector(({ integrations }) => integrations.supportedIntegrations);
  const grants = useCurrentUser().getPlan().integrationGrants;
  useEffect(() => {
    dispatch(loadGrantedFeatures({ grants, supportedIntegrations }));
  }, [dispatch, grants, supportedIntegrations]);
}
