import { useEffect } from 'react';
import { loadGrantedFeatures, useAppDispatch, useCurrentUser, useIntegrationsState } from '@/renderer/store';

/** Works out from plan and catalogue what the user may do with which CRM. */
export function useGrantedFeatures(): void {
  const dispatch = useAppDispatch();
  const { supportedIntegrations } = useIntegrationsState();
  const grants = useCurrentUser().getPlan().integrationGrants;
  useEffect(() => {
    dispatch(loadGrantedFeatures({ grants, supportedIntegrations }));
  }, [dispatch, grants, supportedIntegrations]);
}
