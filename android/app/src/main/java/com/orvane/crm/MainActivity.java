package com.orvane.crm;

import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {}
